// What is looked into each time the main menu starts.
#pragma once

#include <string>

#include "platform/frame/routine.h"
#include "platform/objects/authored_event.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

// Now and then reminds a player whose account lives on this device alone to link it.
class ProtectAccountChecker final : public Component {
public:
    static const ObjectType<ProtectAccountChecker> Type;

private:
    void OnStart() override { StartRoutine(Remind()); }
    Routine Remind();
};

// Claims what a linked account has earned in a sibling game. The reward comes by the inbox.
class CrossPromoChecker final : public Component {
public:
    static const ObjectType<CrossPromoChecker> Type;

    static bool ShouldCheck();
    static void ClaimIfEligible();

private:
    void OnStart() override { ClaimIfEligible(); }
    void OnDestroy() override;
};

// Raises its event against a server of this version or older, to hide ways to screens that don't work there.
class OldServerHandler final : public Component {
public:
    static const ObjectType<OldServerHandler> Type;
    std::string Note;  // for authors

private:
    void OnStart() override;

    std::string _oldServerMinVersion;  // none: never
    AuthoredEvent<> _onOldServer;
};

}  // namespace Vantrell::Game
