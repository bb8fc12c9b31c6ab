// How a player is named and pictured. The code after a name tells players of the same name apart.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/text/localized_text.h"

namespace Vantrell::Game {

class PlayerUsername final : public Component {
public:
    static const ObjectType<PlayerUsername> Type;

    // A negative code isn't shown. Without a clan, the clan's label says so.
    void Set(std::string_view username, int code, std::string_view clanName, bool showName);
    void SetFontMaterial(Material* material);

private:
    Ref<Text> _text;
    Ref<LocalizedText> _clanText;
    bool _showCode = false;
    Color _codeColor{0.5f, 0.5f, 0.5f, 1};
    std::string _selfStyle;  // for the local player's name
};

// Keeps the PlayerUsername beside it at the local player's name.
class SelfUsername final : public Component {
public:
    static const ObjectType<SelfUsername> Type;
    void Set();

private:
    void OnEnable() override;
    void OnDisable() override { _changes.clear(); }

    std::vector<Subscription> _changes;
};

// The local player's code alone.
class UserNameCodeIsolated final : public Component {
public:
    static const ObjectType<UserNameCodeIsolated> Type;
    void Set(int code);

private:
    void OnEnable() override;
    void OnDisable() override { _changes.End(); }

    Ref<Text> _codeText;
    Color _codeColor{0.5f, 0.5f, 0.5f, 1};
    std::string _selfStyle;
    Subscription _changes;
};

// Beside an image.
class PlayerIcon : public Component {
public:
    static const ObjectType<PlayerIcon> Type;
    void SetPlayerIcon(int iconId);
};

// Follows the icon that the local player has chosen.
class SelfProfileIcon final : public PlayerIcon {
public:
    static const ObjectType<SelfProfileIcon> Type;

private:
    void OnEnable() override;
    void OnDisable() override { _changes.End(); }

    Subscription _changes;
};

}  // namespace Vantrell::Game
