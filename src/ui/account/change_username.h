// The screen on which the player picks a name: free with a name tag, else for gems, and not while the server's cooldown
// since the last renaming runs. It waits until the server has told that cooldown.
#pragma once

#include <string>
#include <vector>

#include "app/online/question.h"
#include "model/messages/message.h"
#include "platform/text/localized_text.h"
#include "platform/touch/text_field.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

class ChangeUsername final : public Component {
public:
    static const ObjectType<ChangeUsername> Type;

    static void Load();

    void SetUsername();  // asks whether the player is sure

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

    void OnTyped(const std::string& text);
    void SendUsername(const std::string& name);
    void OnSuccess(const Request* request, const Response& response);
    void OnError(const Request* request, const Response& response);
    void OnLost(const Request& lost);
    void AskForCooldown();
    int64_t GetCooldownSecondsLeft() const;

    void Refresh();
    void UpdateErrorText();
    void ShowMessage(const std::string& term, Color color);

    Ref<TextField> _input;
    Ref<LocalizedText> _inputPlaceholderTextLocalize, _errorLabel, _disclaimerInfoText;
    Ref<QelmButton> _gemButton, _freeButton;
    Ref<Text> _gemCost;
    Color _okTextColor, _errorTextColor, _affordColor, _cannotAffordColor;
    Ref<SceneObject> _currencies, _loadingView, _customizeNameContent;
    AuthoredEvent<> _onSuccesfullySetNewUsername;

    std::string _defaultNameTerm;
    bool _requestPending = false;
    bool _hasUpdatedRenameCooldownInformation = false;
    double _cooldownEnd = 0;  // in the game's time
    int64_t _shownCooldown = 0;
    Question _cooldown;
    std::vector<Subscription> _subscriptions;
};

}  // namespace Vantrell::Game
