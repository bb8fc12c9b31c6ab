/*
 * Logs a client in against a fake server and checks what becomes of the model, the connection and
 * the screens. A test answers, refuses or pushes messages by hand, then reads Storage, the
 * dialogue, the loaded scenes or what the client has sent. The first group starts with a login
 * that is still waiting for its answer, the second with a player who is already signed in. Between
 * them they cover choices that outlive a lost answer, the order in which an account is applied,
 * retries, and the ways in which a device changes its account.
 */
#include "app/online/authentication.h"

#include "app/online/online_test.h"
#include "app/online/player_choices.h"
#include "app/screens/open_screen.h"
#include "model/account/game_settings.h"
#include "model/account/network_status.h"
#include "model/account/statistics.h"
#include "model/config/application_config.h"
#include "model/items/animals.h"
#include "model/messages/account.h"
#include "model/messages/animals.h"
#include "model/messages/clans.h"
#include "model/messages/error_codes.h"
#include "model/messages/friends.h"
#include "model/season/events.h"
#include "model/social/clans.h"
#include "model/store/store.h"
#include "support/sample_login.h"

namespace Vantrell::Game {

namespace {

using Qelm::GameMode;

class Login : public OnlineTest {
protected:
    // The client has asked, and waits.
    Login() {
        // Version, player and token are set before the client starts, because the login request
        // carries all three. Update then sends that request, and each test decides how it is
        // answered.
        game.Device.Version = "2.4.2";
        server = &FakeServers::Install();
        Storage::Account->SetPlayerId("ann");
        Storage::Account->SetAuthToken("token");
        SocialServerModule::Instance().Initialize();
        Client().Update();
    }
    static AuthenticationResponse Sample() { return ReadJson<AuthenticationResponse>(SampleLogin, "the sample"); }
};

TEST_F(Login, KeepsWhatTheServerHasNotHeardOf) {
    constexpr auto noInvites = NotificationSetting::ClanInvitesOptOut;
    Storage::Account->SetNotificationSetting(noInvites, true);
    // The change was made after the login had been asked for, and no answer has come. It must
    // survive the restart and the account that arrives next, and be sent to the server again.
    game.Restart();
    server->Say(SampleLogin);
    EXPECT_TRUE(Storage::Account->GetNotificationSetting(noInvites));
    EXPECT_EQ(server->Last<UpdateSettingsRequest>().Value, static_cast<int>(noInvites));

    server->Answer<UpdateSettingsRequest>(UpdateSettingsResponse());
    Client().Connect();
    server->Say(SampleLogin);
    // Still the one request from before: once it has been answered, a later login has nothing left
    // to repeat.
    EXPECT_EQ(server->Count(Normal::UpdateSettings), 1);
}

TEST_F(Login, FillsTheWholeModel) {
    const auto request = server->Last<AuthenticationRequest>();
    // Compared as text, so the short names of the fields, their order and the absence of empty
    // ones are all fixed.
    EXPECT_EQ(WriteJson(request, Omit::Absent),
              R"({"p":"ann","a":"token","v":"2.4.2","b":"2.4.2","d":"this device","e":"None"})");
    Storage::NetworkStatus->LastGameAddedRTT.Set(45);
    server->Say(SampleLogin);

    const PlayerAccount& account = *Storage::Account;
    EXPECT_EQ(
        Format("{0}#{1} {2}+{3}", account.Username(), account.UsernameCode(), account.Level(), account.Experience()),
        "Tansy#4711 7+30");
    EXPECT_TRUE(account.HasLinkedAppleId && account.HasLinkedGoogleId && account.HasClaimedRunnersRoadStep("step1"));
    EXPECT_EQ(account.Country(), 49);
    EXPECT_TRUE(account.GetAccountSetting(AccountSetting::ChatOptOut));
    // The sample opts out of chat. The four unseen messages are asked for only after that has been
    // switched off again.
    Storage::Account->SetAccountSetting(AccountSetting::ChatOptOut, false);
    EXPECT_EQ(Storage::Clan->GetUnseenChatCount(), 4);
    EXPECT_TRUE(account.IsOnboardingStepCompleted(OnboardingSetting::SetUsername));
    EXPECT_TRUE(Storage::Friends->IsFriend("ben"));
    EXPECT_EQ(Storage::Friends->FriendRequests.Count(), 1);
    EXPECT_EQ(Storage::FeatureFlags, Storage::FeatureFlag::ElitesGameMode);
    EXPECT_TRUE(Storage::Clan->IsInClan("ann") && Storage::Clan->KickedMessage);
    EXPECT_EQ(Storage::Clan->ClanRank, ClanRank::Leader);
    EXPECT_EQ(Storage::Events->AllEvents.size(), 1u);
    EXPECT_EQ(CountOf(Items::Coins), 250);
    EXPECT_EQ(Storage::Animals->GetCurrent().trophies, 90);
    EXPECT_TRUE(Storage::Inventory->Icons.HasIcon(10003));
    EXPECT_EQ(Storage::Store->GetUnseenOffers().Count(), 1);
    EXPECT_EQ(Storage::Progression->PawTokenBuffer(), 40);
    EXPECT_EQ(Storage::Progression->DailyRewards->RemainingDailyGemVideos, 2);
    EXPECT_EQ(Storage::BattlePass->TryGetActiveBattlePass()->Progression.GetTotalProgress(), 120);
    EXPECT_EQ(Storage::Statistics->GetTotalGamesPlayed(), 15);
    EXPECT_EQ(Storage::GameModeStorage->ElitesReigningChampion, "Velvet");
    EXPECT_TRUE(Storage::MapPoolStatus->IsGameModeActive(GameMode::TwoVsTwo));
    EXPECT_EQ(Storage::DirectMessages->Count(), 1);
    EXPECT_TRUE(Storage::Abba->TryGetExperiment("x"));
    EXPECT_EQ(Storage::NetworkStatus->LastGameAddedRTT.Value(), 22);
    EXPECT_THAT(phone.Calls, Contains("analytics user ann"));
    EXPECT_EQ(server->Last<GetLootChestLikelihoodsRequest>().LootChestProductId, 13001);

    // What a later login leaves out is either kept or emptied.
    Client().Connect();
    // This account leaves much out. Feature flags, clan invites and the Elites cycle keep what the
    // login before had brought, while clan, friends and messages are emptied.
    server->Answer<AuthenticationRequest>(YoungAccount());
    EXPECT_EQ(Storage::FeatureFlags, Storage::FeatureFlag::ElitesGameMode);
    EXPECT_EQ(Storage::Clan->ClanInvites.Count(), 1);
    EXPECT_EQ(Storage::GameModeStorage->ElitesCycleTimeData.ElitesCycleNumber, 8);
    EXPECT_FALSE(Storage::Clan->IsInClan());
    // No count can be negative, so a sum of 0 means that each of the three is empty.
    EXPECT_EQ(Storage::Clan->ClanMembers.Count() + Storage::Friends->Friends.Count() + Storage::DirectMessages->Count(),
              0);
}

TEST_F(Login, MakesChoicesAgainThatWereNotAnswered) {
    // The three outfits differ in their second place only: the account has 3001, the first choice
    // clears it, and the second puts 3002 there.
    const std::vector<int> saved{0, 3001, 0, 0, 0, 0, 0}, first{0, 0, 0, 0, 0, 0, 0}, second{0, 3002, 0, 0, 0, 0, 0};
    AuthenticationResponse account = YoungAccount();
    // Each login brings this outfit, as if the server had heard of no choice. Whatever else the
    // animal wears afterwards comes from the client's own memory.
    account.Animals.front().outfit = saved;
    account.PlayerIconsOwned = {10002, 10003};
    const auto logIn = [&] {
        server->IsReachable = true;
        Client().Connect();
        server->Answer<AuthenticationRequest>(account);
    };
    server->Answer<AuthenticationRequest>(account);

    // Sent while connected, but the connection ends before an answer comes. The choices after it
    // are made without any connection.
    SendChoice(SetAnimalOutfitRequest{1000, first});
    server->GoOffline();
    SendChoice(SetAnimalOutfitRequest{1000, second});
    SendChoice(SetAnimalPowerupsRequest{1000, {7004}});
    // Must not keep the choices around it from being made again.
    SendChoice(SetAnimalPowerupsRequest{1003, {7004}});  // who isn't the player's
    SendChoice(ChangePlayerIconRequest{10003});
    logIn();
    EXPECT_EQ(Storage::Animals->GetCurrent().outfit, second);
    EXPECT_EQ(Storage::Animals->GetCurrent().powerupLoadout.Offensive(), 7004);
    EXPECT_EQ(Storage::Inventory->Icons.ActiveIcon(), 10003);
    // One request from before the connection was lost and one after the login. The first choice
    // isn't repeated, because the second has replaced it.
    EXPECT_EQ(server->Sent<SetAnimalOutfitRequest>().size(), 2u);
    EXPECT_EQ(server->Last<SetAnimalOutfitRequest>().Outfit, second);

    server->Answer<SetAnimalOutfitRequest>(0);  // to the first, which nobody waits for any more
    // Now the latest choice is answered too and nothing waits any more, so the next login may put
    // the saved outfit back.
    server->Answer<SetAnimalOutfitRequest>(0);
    logIn();
    EXPECT_EQ(Storage::Animals->GetCurrent().outfit, saved);

    SendChoice(SetAnimalOutfitRequest{1000, second});
    // A server that couldn't save hasn't decided anything. The choice goes on waiting and is made
    // again after the next login.
    server->Refuse<SetAnimalOutfitRequest>(ErrorCodes::NotSaved);
    logIn();
    EXPECT_EQ(Storage::Animals->GetCurrent().outfit, second);
}

TEST_F(Login, MakesAChoiceAgainThatWasTakenBackMeanwhile) {
    server->Answer<AuthenticationRequest>(YoungAccount());
    // The last value equals the first. Two answers arrive and the third is lost, so a client that
    // compared values alone could take the answer to the first for one to the last and forget the
    // change.
    for (const int64_t bits : {2, 0, 2}) SendChoice(UpdateSettingsRequest{SettingsType::Account, bits});
    for (int answered = 0; answered < 2; ++answered) server->Answer<UpdateSettingsRequest>(0);
    server->GoOffline();
    server->IsReachable = true;
    Client().Connect();
    server->Answer<AuthenticationRequest>(YoungAccount());
    EXPECT_TRUE(Storage::Account->GetAccountSetting(AccountSetting::ChatOptOut));
}

TEST_F(Login, ThatBringsTheSameTakesNothingAwayMeanwhile) {
    AuthenticationResponse account = Sample();
    account.Inventory[Items::NameChange] = 1;
    account.FriendRequests = {{.PlayerId = "cy"}};
    account.Friends = {{.PlayerId = "ben"}, {.PlayerId = "dot", .LastOnline = 9}};
    const auto logIn = [&] {
        Client().Connect();
        server->Answer<AuthenticationRequest>(account);
    };
    server->Answer<AuthenticationRequest>(account);
    // Both friends are put online by hand, as the account doesn't say it. Of the two, dot alone
    // comes with a LastOnline, so the next login must take only dot for gone.
    for (const auto& player : Storage::Friends->Friends) player->State = PlayerOnlineState::Shop;

    std::vector<std::string> seen, news;
    std::vector<Subscription> kept;
    // Runs at each change that is announced and writes down a good part of the model. An observer
    // that was called while the login was half applied would leave a line that differs from the
    // others.
    const auto look = [&](auto&&...) {
        const Animals& animals = *Storage::Animals;
        seen.push_back(Format("{0} {1} {2} {3} {4} {5} {6}", WriteJson(Storage::Inventory->GetItems()),
                              animals.AnimalId(), animals.GetSumTrophies(), animals.UpgradableAnimals.Count(),
                              Storage::Friends->GetFriendsOnlineCount(), Storage::Store->Offers.size(),
                              Storage::DirectMessages->Count()));
    };
    // Additions and removals are noted apart from changes, because a list that is emptied and
    // filled again ends up the same but tells its observers that everyone left and came back.
    const auto follow = [&](auto& list) {
        kept.push_back(list.OnChangedEvent.Subscribe(look));
        kept.push_back(list.OnItemAdded.Subscribe([&](auto&&) { news.emplace_back("added"); }));
        kept.push_back(list.OnItemRemoved.Subscribe([&](auto&&) { news.emplace_back("removed"); }));
    };
    follow(Storage::Friends->Friends);
    follow(Storage::Friends->FriendRequests);
    follow(Storage::Clan->ClanInvites);
    follow(Storage::Animals->UpgradableAnimals);
    for (const int id : {Items::Coins, Items::Gems, Items::NameChange})
        kept.push_back(Storage::Inventory->GetTrackedItem(id).OnChangedEvent.Subscribe(look));
    kept.push_back(Storage::Animals->OnAnimalChanged.Subscribe(look));
    kept.push_back(Storage::Store->Skins.OnChangedEvent.Subscribe(look));
    kept.push_back(Storage::DirectMessages->Messages.OnChangedEvent.Subscribe(look));

    logIn();
    // Only dot has gone meanwhile.
    EXPECT_THAT(Storage::Friends->GetFriendById("ben")->State, PlayerOnlineState::Shop);
    EXPECT_EQ(Storage::Friends->GetFriendsOnlineCount(), 1);
    logIn();
    // Also the first line must show one friend online, not two: dot's new state is in place before
    // anything is announced.
    EXPECT_THAT(seen, Each(seen.back()));
    EXPECT_THAT(news, IsEmpty());
}

TEST_F(Login, GoesThroughItsStepsInOrder) {
    std::vector<std::string> steps;
    std::vector<Subscription> kept;
    // The mark tells that the client already counted as logged in when the step came. A step is
    // noted the first time only, so repeated events don't disturb the order.
    const auto note = [&](std::string step) {
        if (Client().Authenticated) step += '!';
        if (std::ranges::count(steps, step) == 0) steps.push_back(step);
    };
    const auto follow = [&](auto& event, const char* step) {
        kept.push_back(event.Subscribe([=](auto&&...) { note(step); }));
    };
    // Set before anybody follows the event. The sample hasn't reached the step that opens this
    // mode, so the login has to leave it, and that gives the last step.
    Storage::GameSettings->SetGameMode(GameMode::TwoVsTwo);
    follow(Storage::GameSettings->OnGameModeChanged, "mode");
    follow(Storage::DirectMessages->Messages.OnChangedEvent, "inbox");
    follow(Storage::Statistics->OnGamesPlayedChangedEvent, "games");
    follow(Storage::Account->OnCurrentRunnersRoadStepChangedEvent, "road");
    follow(BattlePassState::OnActiveBattlePassChanged, "pass");
    follow(Storage::Progression->OnPawTokenTimerChangedEvent, "tokens");
    follow(Storage::Store->Skins.OnChangedEvent, "store");
    follow(Storage::Inventory->Icons.OnActiveIconChangedEvent, "icons");
    follow(Storage::Animals->OnAnimalChanged, "animals");
    follow(Storage::Inventory->GetTrackedItem(Items::Coins).OnChangedEvent, "items");
    follow(Clans::OnMembersChanged, "clan");
    follow(Storage::Friends->FriendRequests.OnChangedEvent, "friends");
    follow(Storage::Account->OnUsernameChangedEvent, "name");
    for (const char* action : {"first", "second"}) AddToOnAuthenticated([=] { note(action); });

    server->Say(SampleLogin);
    // The model is filled first, from the name to the games, and only then is the client
    // authenticated. The waiting actions run with the latest first, followed by the inbox and the
    // mode.
    EXPECT_THAT(steps, ElementsAre("name", "friends", "clan", "items", "animals", "icons", "store", "tokens", "pass",
                                   "road", "games", "second!", "first!", "inbox!", "mode!"));
}

TEST_F(Login, WaitsForTheLoadingScreenToApplyIt) {
    // While this scene is open the account is received but not applied: the client is connected,
    // yet the level is still 1 and the heartbeat stays in the queue.
    Open(Scene::Loading);
    Client().QueueRequest(HeartbeatRequest());
    server->Say(SampleLogin);
    // Both messages are newer than the account that waits. They have to be applied after it, or
    // the account would overwrite the friend's state and the invite.
    server->Push(Normal::SetPlayerState, SetPlayerStateResponse{FriendStateChange{"ben", PlayerOnlineState::Shop}});
    server->Push(Normal::GotInviteToClan, GotInviteToClanResponse{ClanInviteDetails{{"c9"}, {"ben", "Ben"}}});
    EXPECT_TRUE(Client().IsConnected() && ApplicationConfig::Instance().FlagDownloadConfig);
    EXPECT_EQ(Storage::Account->Level(), 1);
    EXPECT_EQ(server->Count(Normal::Heartbeat), 0);

    ApplyAccountData(Sample());
    Client().Update();
    EXPECT_EQ(server->Count(Normal::Heartbeat), 1);
    EXPECT_EQ(Storage::Friends->GetFriendById("ben")->State, PlayerOnlineState::Shop);
    EXPECT_EQ(Storage::Clan->ClanInvites.Count(), 2) << "the sample's own, and the one that came meanwhile";
}

TEST_F(Login, CountsOnlyForItsOwnConnection) {
    Open(Scene::Loading);
    Client().QueueRequest(HeartbeatRequest());
    server->Say(SampleLogin);
    // The account that waits now belongs to a connection that is gone. Applying it must not open
    // the queue of the new one, which gets its turn only with an answer of its own.
    Client().Connect();  // while the account waits
    ApplyAccountData(Sample());
    Client().Update();
    EXPECT_EQ(server->Count(Normal::Heartbeat), 0);

    server->Say(SampleLogin);
    ApplyAccountData(Sample());
    Client().Update();
    EXPECT_EQ(server->Count(Normal::Heartbeat), 1);
}

TEST_F(Login, LeavesAModeThatIsClosed) {
    // TwoVsTwo stays open with the step "duos" and closes without it. Elites goes by the cycle
    // that was joined last: the sample is in cycle 8, so 8 stays and 7 falls back to QuickPlay.
    const struct {
        GameMode chosen;
        std::string roadStep;
        int cycleJoined;
        GameMode then;
    } cases[] = {
        {GameMode::TwoVsTwo, "duos", 0, GameMode::TwoVsTwo},
        {GameMode::TwoVsTwo, "clans", 8, GameMode::QuickPlay},
        {GameMode::Elites, "", 8, GameMode::Elites},
        {GameMode::Elites, "duos", 7, GameMode::QuickPlay},
    };
    for (const auto& one : cases) {
        AuthenticationResponse account = Sample();
        account.ClaimedRunnersRoadSteps = {one.roadStep};
        Storage::GameSettings->SetGameMode(one.chosen);
        WritePreference(LastElitesCycleJoinedKey, one.cycleJoined);
        ApplyAccountData(account);
        EXPECT_EQ(Storage::GameSettings->GameMode(), one.then) << one.roadStep;
    }
}

TEST_F(Login, SendsTheMainMenuBackToLoadAnotherConfiguration) {
    Open(Scene::MainMenu);
    AuthenticationResponse account = Sample();
    // With the hash that the client already has, the menu stays. The untouched sample, in the
    // second half, brings another one and leads to a restart.
    account.ServerConfigHash = ApplicationConfig::Instance().GetLocalConfigHash();
    server->Answer<AuthenticationRequest>(account);
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::MainMenu));

    Client().Connect();
    server->Answer<AuthenticationRequest>(Sample());
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::SoftRestart));
}

TEST_F(Login, StopsAnAppThatIsTooOldForGood) {
    // None of these may lock a player out: the same version, an older one, and texts that don't
    // make a whole version.
    for (const char* harmless : {"2.4.2", "1.10.0", "", "3", "three.0.0"}) {
        EXPECT_FALSE(ForcedToUpdate({.ServerMinVersion = harmless})) << harmless;
    }
    // Parts are compared as numbers. As text "2.10.0" would come before "2.4.2", and the app would
    // wrongly count as new enough.
    server->Answer<AuthenticationRequest>(AuthenticationResponse{.ServerMinVersion = "2.10.0"});
    EXPECT_FALSE(Client().Authenticated);
    EXPECT_EQ(Dialogue(), "SETTINGS/UPDATE_BODY");
    Choose("MISC/UPDATE");
    EXPECT_THAT(phone.Calls, Contains(HasSubstr("open https://")));
    // Opening the store doesn't close the dialogue, so there is no way past it into the game.
    EXPECT_EQ(Dialogue(), "SETTINGS/UPDATE_BODY");
}

TEST_F(Login, IsTriedOnceMoreWhereAPartOfItFailsAndThenCounts) {
    log.Allow({"A part of the login failed"});
    Storage::Account->SetLevel(3);
    // Rising from level 3 to 4 gives the login something to log, and this makes it fail there. The
    // hook goes on throwing, so the second attempt has to count in spite of it.
    game.Hooks.LogEvent = [](auto&&...) { throw std::runtime_error("no room"); };
    AuthenticationResponse account = YoungAccount();
    account.Level = 4;
    // From here on the fake answers a login by itself, which the second attempt needs. It comes
    // between 4 and 6 seconds after the failure.
    server->Account = account;
    server->Answer<AuthenticationRequest>(account);
    EXPECT_FALSE(Client().Authenticated);
    game.RunFor(4);
    EXPECT_EQ(server->Attempts, 1);
    game.RunFor(2);
    EXPECT_EQ(server->Attempts, 2);
    EXPECT_TRUE(Client().Authenticated);
    EXPECT_EQ(Storage::Account->Username(), "Tansy");
}

TEST_F(Login, SurvivesAMinimumVersionThatIsNone) {
    AuthenticationResponse account = YoungAccount();
    account.ServerMinVersion = "soon";
    server->Answer<AuthenticationRequest>(account);
    EXPECT_TRUE(Client().Authenticated);
    // A minimum that can't be read is kept as none, and the login goes on.
    EXPECT_EQ(ApplicationConfig::Instance().ServerMinVersion, "");
}

TEST_F(Login, ThatIsRefusedIsNotTriedAgain) {
    server->Refuse<AuthenticationRequest>(43);
    server->HangUp(EntryPointPort);
    game.RunFor(5);
    // A refusal is an answer, unlike a lost connection, so the client stays away even after the
    // server has hung up. It asks again only when told to connect.
    EXPECT_EQ(server->Attempts, 1);
    EXPECT_THAT(Warnings(), IsEmpty());
    EXPECT_EQ(Dialogue(), "");

    Client().Connect();
    server->Refuse<AuthenticationRequest>(72);
    EXPECT_EQ(Dialogue(), "SETTINGS/BANNED_BODY");
}

using Accounts = SignedInTest;

TEST_F(Accounts, AGameThatThePlayerHasLeftForAnotherWaitsUntilItIsTapped) {
    ModalDialogue::Show("MISC/SUCCESS_HEADER", "MISC/SUCCESS_LABEL");
    server->Say(Response::To(Request(Normal::Authentication), ErrorCodes::PlayingElsewhere).Serialize());
    const int attempts = server->Attempts;
    // Neither time nor a pause and a return may bring the client back. If it logged in by itself,
    // two devices could go on taking the player from each other.
    for (const bool isPaused : {false, true, false}) {
        isPaused ? game.World.Pause() : game.World.Resume();
        game.RunFor(100);
    }
    EXPECT_EQ(server->Attempts, attempts);
    EXPECT_EQ(Dialogue(), "SETTINGS/PLAYING_ELSEWHERE_BODY");
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::ModalDialogue));
    Choose("SETTINGS/PLAY_HERE");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::SoftRestart));
}

TEST_F(Accounts, AServerThatCannotSaveIsAskedUntilItLetsInAndNoQuestionGetsLost) {
    // Without an account the fake leaves each login open, so every attempt below can be refused by
    // hand.
    server->Account.reset();
    Client().AskForAccount();  // over the connection of the login before, which goes on counting
    SceneManager::MarkSceneAsLoaded(Scene::InGame);
    server->Refuse<AuthenticationRequest>(ErrorCodes::NotSaved);
    EXPECT_EQ(Dialogue(), "") << "in a race, which goes on without an account";
    SceneManager::Reset();
    // Another question is already open when the trouble begins. The notice about the server has to
    // wait beside it, and must later go without taking it along.
    ModalDialogue::Show("MISC/ERROR_HEADER", "SETTINGS/RESTART_TRY_AGAIN_BODY");
    // A little more than the pause between two attempts, so that the next request is there to be
    // refused.
    game.RunFor(5.2);
    for (int attempt = 0; attempt < 3; ++attempt) {
        server->Refuse<AuthenticationRequest>(ErrorCodes::NotSaved);
        EXPECT_TRUE(ModalDialogue::IsAsked("SETTINGS/SERVER_TROUBLE_BODY"));
        game.RunFor(5.2);
    }
    server->Answer<AuthenticationRequest>(YoungAccount());
    EXPECT_FALSE(ModalDialogue::IsAsked("SETTINGS/SERVER_TROUBLE_BODY"));
    EXPECT_EQ(Dialogue(), "SETTINGS/RESTART_TRY_AGAIN_BODY") << "nobody has answered it";
    const int attempts = server->Attempts;
    // After the login that succeeded, no attempt may be left over from the refusals.
    game.RunFor(10);
    EXPECT_EQ(server->Attempts, attempts);
}

TEST_F(Accounts, ALoginRemindsOfTheBasketsThatAreLeft) {
    server->Account->Inventory[13001] = 1;
    for (const int baskets : {1, 0}) {
        // The second round brings an account without the basket, and the reminder from the first
        // has to disappear with it.
        server->Account->Inventory[13001] = baskets;  // it was opened, and the answer got lost
        Client().Connect();
        Client().Update();
        Client().Update();
        EXPECT_EQ(Storage::DirectMessages->Count(), baskets);
    }
}

TEST_F(Accounts, ABanEndsTheConnectionAndTheGame) {
    log.Allow({"BANNED!"});
    ModalDialogue::Show("SHARED/ERROR", "which must not hide the reason");
    game.RunFrames(1);
    server->Push(Normal::BannedIngame, BanResponse());
    EXPECT_EQ(Dialogue(), "SETTINGS/BANNED_BODY");
    EXPECT_THAT(game.Find("Description")->GetComponent<Text>()->GetText(), HasSubstr("30"));
    // Long enough for a client that reconnects by itself to have done so; after a ban it must not.
    game.RunFor(5);
    EXPECT_FALSE(Client().IsConnected());
    Choose("MISC/QUIT");
    EXPECT_TRUE(game.World.IsQuitting());
}

TEST_F(Accounts, ADeviceWithoutOneJustTakesIt) {
    // Now there is no account to lose, so the new one is taken without a question.
    Storage::Delete();
    Exchange(RegisterRequest{"Zoë"}, RegisterResponse{{"zoe", "key"}, "Zoë", 7});
    EXPECT_EQ(server->Last<RegisterRequest>().Username, "Zoë");
    // Name and token must come back from what was saved. The token is kept among the secrets.
    game.Restart();
    EXPECT_EQ(Storage::Account->GetSelfAsFriend().ToString(), "Zoë#7");
    EXPECT_EQ(game.Secrets.Read(PlayerAccount::AuthTokenName), "key");

    Storage::Delete();
    WritePreference("kept", 1);
    Exchange(AccountRecoveryRequest{"code"}, AccountRecoveryResponse{{"old", "key"}});
    EXPECT_EQ(Storage::Account->PlayerId(), "old");
    // Preferences written before there was an account stay. When one account replaces another, as
    // in the next test, they go.
    EXPECT_TRUE(game.Preferences.HasKey("kept"));
    EXPECT_EQ(Dialogue(), "");
}

TEST_F(Accounts, AServiceThatBelongsToAnotherLeadsThereAfterTwoQuestions) {
    WritePreference("forgotten", 1);
    Storage::Account->HasLinkedGoogleId = true;
    // The answer says that the service isn't linked here but belongs to Rex. The link that was
    // assumed is taken back, and the player is asked twice before leaving the present account.
    Exchange(RegisterGameServiceRequest(), RegisterGameServiceResponse{false, "Rex", "rex", "key"});
    EXPECT_FALSE(Storage::Account->HasLinkedGoogleId);
    EXPECT_EQ(Dialogue(), "SETTINGS/FOUND_EXISTING_GAME_SERVICE_ACCOUNT_WARNING_BODY");
    Choose("MISC/OK");
    EXPECT_EQ(Dialogue(), "SETTINGS/LOGIN_LOSE_ACCOUNT_WARNING_BODY");
    Choose("MISC/OK");
    // The request needs a code from the platform, which takes a moment to arrive.
    game.RunFrames(2);
    EXPECT_EQ(server->Last<LoginWithGoogleGamesRequest>().AuthCode, "auth-code");

    server->Answer<LoginWithGoogleGamesRequest>(LoginWithGoogleGamesResponse{{"rex", "key"}});
    Choose("MISC/OK");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::SoftRestart));
    game.Restart();
    EXPECT_EQ(Storage::Account->PlayerId() + Storage::Account->AuthToken(), "rexkey");
    EXPECT_TRUE(Storage::Account->GdprConsent());
    // What belonged to the account before is gone, while the consent is still given and needn't be
    // asked for again.
    EXPECT_FALSE(game.Preferences.HasKey("forgotten"));
}

TEST_F(Accounts, ALinkIsCelebratedOnce) {
    Exchange(CompleteLinkDeviceRequest(), 0);
    EXPECT_EQ(ReadPreference<int>("MarkPlayerPrefsForDeletion"), 1);
    EXPECT_EQ(Dialogue(), "SETTINGS/LINKED_SUCCESS_BODY");
    ModalDialogue::ForceHide();
    // The same answer once more, after the first has been dealt with, must not open the dialogue
    // again.
    Exchange(CompleteLinkDeviceRequest(), 0);
    EXPECT_EQ(Dialogue(), "");
}

TEST_F(Accounts, ADeletionWithoutATimeIsAMonthAway) {
    server->Push(Normal::AccountScheduledForDeletion, ScheduledForDeletionResponse{-1});
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::ScheduledDeletion));
    // Thirty days of 86,400 seconds, in place of the -1 that stands for no time.
    EXPECT_EQ(ArgumentsOf<ScheduledDeletionArguments>().SecondsRemaining, 2592000);
}

TEST_F(Accounts, ANewNameIsPaidAndShownEverywhere) {
    Storage::Inventory->AddItem(Items::NameChange, 2, false);
    // Only with a party is there anyone who must be told the new name, which the last message to
    // the party has to carry.
    server->PutInParty({server->CardOf(server->PlayerId, "Tansy")});
    // Three changes, each paid in another way: the first answer names no price and takes one of
    // the two name changes, the others name gems and coins.
    Exchange(ChangeUsernameRequest{"Pip"}, ChangeUsernameResponse{"Pip", 1});
    Exchange(ChangeUsernameRequest{"Pop"}, ChangeUsernameResponse{"Pop", 2, Items::Gems, 20});
    Exchange(ChangeUsernameRequest{"Pup"}, ChangeUsernameResponse{"Pup", 3, Items::Coins, 20});
    EXPECT_EQ(Storage::Account->Username(), "Pup");
    EXPECT_THAT((std::array{CountOf(Items::NameChange), CountOf(Items::Gems), CountOf(Items::Coins)}),
                ElementsAre(1, 10, 250));
    EXPECT_EQ(server->SentToParty.back().setplayerlobbystate().lobbystate().username(), "Pup");
    // Three changes of name, but the setting is sent a single time.
    ASSERT_EQ(server->Count(Normal::UpdateSettings), 1);
    EXPECT_EQ(server->Last<UpdateSettingsRequest>().Value, 256);
}

}  // namespace

}  // namespace Vantrell::Game
