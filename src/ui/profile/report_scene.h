// The screen on which the player reports a player, a clan or a line of chat, for one or more reasons. The server allows
// only a few reports; the screen asks how many are left.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/online/question.h"
#include "app/screens/base_scene.h"
#include "model/social/clan_state.h"
#include "platform/objects/authored_event.h"

namespace Vantrell {
class LocalizedText;
}

namespace Vantrell::Game {

class QelmButton;
enum class ReportReasons : int;

enum class ReportContext { None, Clan, ClanChat, PartyChat, Player };

// What is empty is not part of the report.
struct ReportArguments {
    static constexpr Scene Screen = Scene::Report;
    ReportContext GetContext() const;

    std::optional<ClanState> Clan;
    std::string PlayerId, PlayerName, MessageId;
};

class ReportScene final : public BaseScene {
public:
    static const ObjectType<ReportScene> Type;

    // Whether the screen is opened. It isn't for the player's own id.
    static bool LoadReportPlayer(std::string playerId, std::string playerName);
    static bool LoadReportPartyChat(std::string playerId, std::string playerName, std::string msgId);
    static bool LoadReportClan(ClanState clan);
    static bool LoadReportClanChat(ClanState clan, std::string playerId, std::string playerName, std::string msgId);
    static bool LoadPreWarmed();  // about what it was last opened for

    std::vector<ReportReasons> GetReportReasons() const;
    void UpdateReportButton();
    void Report();

    Scene GetScene() const override { return Scene::Report; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnStart() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void ErrorCallback(const Request* request, const Response& response) override;
    void RaiseEventOfContext() const;

    Ref<LocalizedText> _nameTerm, _remainingText;
    Ref<QelmButton> _reportButton;
    Ref<QelmButton> _toggleButtonVerbalAbuse, _toggleButtonInappropriateUsername, _toggleButtonScamming,
        _toggleButtonInappropriateClanMotd;
    AuthoredEvent<> OnAwake_ReportClan, OnAwake_ReportMyClan, OnAwake_ReportClanChat, OnAwake_ReportPlayerChat,
        OnAwake_ReportPlayer;

    ReportArguments _subject;
    Question _remainingReports;
};

}  // namespace Vantrell::Game
