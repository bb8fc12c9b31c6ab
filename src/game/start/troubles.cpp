/*
 * Turns the troubles of a start into modal dialogues. Damage that has already been dealt with goes
 * through TellOfDamage, which offers nothing but to accept it. A server that can't be used offers
 * another try or the way out, and a second game only the way out. Broken settings are told at
 * once, while later failures to save are told through the subscription that the caller has to
 * keep.
 */
#include "game/start/troubles.h"

#include "app/screens/modal_dialogue.h"
#include "foundation/format.h"
#include "foundation/services/device.h"
#include "foundation/services/profiles.h"
#include "foundation/text/durations.h"

namespace Vantrell::Game {

namespace {

using Option = ModalDialogue::Option;

void TellOfDamage(std::string descriptionTerm, TermParameters parameters) {
    ModalDialogue::Show("START/BROKEN_FILE_HEADER", std::move(descriptionTerm), ModalDialogue::DefaultAcceptButton(),
                        {}, {}, {}, std::move(parameters));
}

}  // namespace

void TellOfServer(const ServerProcess::Start& start, std::function<void()> startAgain) {
    if (!start.BrokenWorld.empty()) TellOfDamage("START/BROKEN_WORLD_BODY", {{"FILE", start.BrokenWorld}});
    // Without a value, MendedFrom is neither equal to 0 nor greater, so neither dialogue is shown.
    // With 0 the first one is, and with 90 the second, which names the time.
    if (start.MendedFrom == 0) TellOfDamage("START/MENDED_WORLD_BODY", {});
    if (start.MendedFrom > 0) {
        TellOfDamage("START/RESTORED_WORLD_BODY", {{"TIME", Utils::StringUtils::FormatTimeVerbose(*start.MendedFrom)}});
    }
    if (start.Failure.empty()) return;
    // In main.cpp startAgain joins the server anew and reports here again, so this dialogue comes
    // back for as long as the joining fails.
    ModalDialogue::Show("START/NO_SERVER_HEADER", "START/NO_SERVER_BODY", Option("MISC/RETRY", std::move(startAgain)),
                        ModalDialogue::QuitButton(), {}, {}, {{"REASON", start.Failure}});
}

// Who was invited has a command to run again, for somebody new.
void TellOfOtherGame(const GameOptions& options) {
    const bool wasInvited = !options.Link.empty();
    // The proposed name has to differ from the profile in use, or the command would meet the same
    // open game: ann is sent to ben, and everybody else to ann.
    const std::string command = wasInvited ? "--profile " + ReserveProfile()
                                           : Format("./play --profile {0}", options.Profile == "ann" ? "ben" : "ann");
    ModalDialogue::Show("START/ALREADY_PLAYING_HEADER",
                        wasInvited ? "START/ALREADY_PLAYING_INVITED_BODY" : "START/ALREADY_PLAYING_BODY",
                        ModalDialogue::QuitButton(), {}, {}, {}, {{"COMMAND", command}});
}

Subscription TellOfPreferences(SavedPreferences& preferences) {
    if (const auto& broken = preferences.GetBrokenFile(); !broken.empty()) {
        TellOfDamage("START/BROKEN_SETTINGS_BODY", {{"FILE", broken.string()}});
    }
    return preferences.OnCannotSave.Subscribe([] {
        ModalDialogue::Show("START/CANNOT_SAVE_HEADER", "START/CANNOT_SAVE_BODY", ModalDialogue::DefaultAcceptButton(),
                            {}, {}, {}, {{"FOLDER", Current<Device>().PersistentFolder().string()}});
    });
}

}  // namespace Vantrell::Game
