/*
 * Checks that what happens to powerups in the simulation is shown and heard once, on the right
 * runner, and that views go back to their pool. Most tests use a PowerupRange, where a running
 * game drives the race, and look for effects by their source and occasion. Tests that need to
 * step, roll back or replace the session use LooseViews instead, which turns the session's events
 * into views without a driver. In those the order is to step the simulation, pass on the events
 * and only then run a displayed frame. The last test runs whole races in a row and watches the
 * number of objects.
 */
#include <gmock/gmock.h>
#include <map>
#include <set>

#include "app/audio/audio_pool.h"
#include "model/account/device_settings.h"
#include "platform/particles/particle_system.h"
#include "platform/renderers/sprite_renderer.h"
#include "race/actors/actor_factory.h"
#include "race/powerups/actor_effect.h"
#include "race/powerups/powerup_actor.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/entities/powerup_catalogue.h"
#include "support/online_race.h"
#include "support/race/powerup_range.h"
#include "support/recorded_speaker.h"

namespace Vantrell::Game {
namespace {

using Qelm::QelmEvent;
using testing::ElementsAre;
using testing::IsEmpty;

// Filters all living effects by the powerup that caused them and by the occasion. The powerup is
// compared by address alone, so two of the same type are kept apart.
std::vector<ActorEffect*> EffectsOf(const Qelm::Entity& powerup, Occasion occasion) {
    std::vector<ActorEffect*> found = ActorEffect::GetAll();
    std::erase_if(found, [&](const ActorEffect* effect) {
        return effect->GetContext().Source != &powerup || effect->GetContext().Occasion != occasion;
    });
    return found;
}

// Whether it came within two seconds.
bool RunUntilShown(TestGame& game, const Qelm::Entity& powerup, Occasion occasion) {
    // Stops at the first frame with a match and runs none if there already is one. The check is
    // repeated after the loop, because the effect may come in the last of the 60 frames.
    for (int frame = 0; frame < 60 && EffectsOf(powerup, occasion).empty(); ++frame) game.RunFrames(1);
    return !EffectsOf(powerup, occasion).empty();
}

// The views of a session that no driver runs, so that a test can roll it back. Runners get a bare actor.
class LooseViews {
public:
    // Clones the driver's template as a parent for the views. The result of the pooler call is
    // dropped; it is made for what it sets up.
    explicit LooseViews(Qelm::QelmSession& session) : _session(session), _root(*FindTemplate("Race/Driver")->Clone()) {
        QelmAudioPooler::GetAudioSourcePooler();
    }

    void Handle(std::span<const QelmEvent> events) {
        // Events pass through RelinkRecreated first, and only those it returns are acted on.
        for (const QelmEvent& event : ActorFactory::RelinkRecreated(events)) {
            // Comes before the look at the type, so runners and powerups are taken down the same
            // way.
            if (event.EventType == QelmEvent::Type::DestroyObject) {
                ActorFactory::Delete(event);
            } else if (event.ObjectType == Qelm::EntityType::Player) {
                Actor& runner = *SceneObject::Create("Runner", &_root)->AddComponent<Actor>();
                // The actor gets its entity before it is registered.
                runner.SetEntity(event.Object);
                ActorFactory::Register(runner);
            } else if (event.Object && !event.Object->IsRemoved()) {
                ActorFactory::Create(event, _session, _root);
            }
        }
    }

    void Flush() {
        // The events have to be handled before the session drops them, or the views would miss
        // them for good.
        Handle(_session.GetEventsToFlush());
        _session.FlushAllEvents();
    }

    // The powerups of the race, and the entities of all views that work.
    std::pair<std::set<const Qelm::Entity*>, std::multiset<const Qelm::Entity*>> Count() const {
        // A set holds each powerup once, while a multiset keeps duplicates. A powerup with two
        // views therefore makes the two sides differ, and so does one with none.
        std::pair<std::set<const Qelm::Entity*>, std::multiset<const Qelm::Entity*>> found;
        for (Qelm::Entity* entity : _session.GetAllEntities()) {
            if (entity->AsPowerup()) found.first.insert(entity);
        }
        for (PowerupActor* view : _root.GetComponentsInChildren<PowerupActor>()) found.second.insert(view->GetEntity());
        return found;
    }

private:
    // Only a reference, so the race has to be declared before the views and outlive them.
    Qelm::QelmSession& _session;
    SceneObject& _root;
};

TEST(PowerupViews, EachTypeIsSeenAndThenReturnsToThePoolInSilence) {
    const RecordedSpeaker speaker;
    TestGame game;
    // Walks the whole catalogue, so a newly added type is tested without a change here, and fails
    // until it has a definition.
    for (const Qelm::CatalogueRow& row : Qelm::PowerupTypes()) {
        SCOPED_TRACE(row.type);
        const auto entry = FindAsset<ActorDefinitions>("Race/Powerups")->Find(row.type);
        ASSERT_TRUE(entry);

        // What kills or pushes shows whom, and also when that one blocks.
        const Qelm::PowerupConfig& config = *Qelm::ShippedRaceConfig().GetPowerup(row.type);
        if (config.KillTargetsConfig || config.ApplyForceToTargetsConfig) {
            EXPECT_THAT(entry.Definition->SuccessfulHit, testing::Not(IsEmpty()));
            EXPECT_THAT(entry.Definition->UnsuccessfulHit, testing::Not(IsEmpty()));
        }

        Qelm::TestRace race({.runners = 2});
        LooseViews views(race.Session());
        race.SkipCountdown();
        // Gives the runners their actors before the powerup appears beside one of them.
        views.Flush();
        Qelm::PowerupEntity& powerup = race.Spawn(0, row.type, race.Position() + Qelm::Units(0, 1));
        // Passives count as seen from the start and skip the loop; a later test covers what they
        // show.
        bool wasSeen = row.IsPassive();
        // Ends when the powerup is removed, or after 700 frames if it never is.
        for (int frame = 0; frame < 700 && !powerup.IsRemoved() && !row.IsPassive(); ++frame) {
            race.Step();
            views.Flush();
            game.RunFrames(1);
            // The view may already be gone or not yet there, so it is looked up again in each
            // frame and may be null.
            const PowerupActor* view = PowerupActor::GetPowerup(powerup.GetId());
            wasSeen |= !EffectsOf(powerup, Occasion::Use).empty() ||
                       (view && view->GetObject()->GetComponentInChildren<Renderer>());
            // Goes through the sprites held by the pool as well, since one without a picture is a
            // fault of the assets whoever uses it.
            for (const SpriteRenderer* sprite :
                 LoadingAssets::Instance()->GetObject()->GetComponentsInChildren<SpriteRenderer>()) {
                ASSERT_TRUE(sprite->Sprite) << sprite->GetObject()->GetPath();
            }
        }
        EXPECT_TRUE(wasSeen);
        // The view must have left the register, whichever way the powerup ended.
        EXPECT_EQ(PowerupActor::GetPowerup(powerup.GetId()), nullptr);
        // One-shot sounds run out by themselves, but a loop that nobody stopped would go on after
        // its powerup.
        for (const RecordedSpeaker::Sound& sound : speaker.Sounds)
            EXPECT_TRUE(sound.WasStopped || !sound.Settings.Loop);
        // Empties the pool and the factory, so that the next type starts with nothing left over
        // from this one.
        LoadingAssets::Instance()->GetObject()->DestroyNow();
        ActorFactory::OnShutdown();
    }
}

TEST(PowerupViews, ABlockedSawClangsAndBreaksTheShield) {
    TestGame game;
    const PowerupRange range(game);
    const Qelm::PowerupEntity& shield = range.Use(7100, range.Own());
    const Qelm::PowerupEntity& saw = range.Use(7001, range.Rival());
    ASSERT_TRUE(RunUntilShown(game, saw, Occasion::UnsuccessfulHit));
    // The shield shows its own effects for the block, and two frames give them time to appear.
    game.RunFrames(2);
    EXPECT_THAT(EffectsOf(saw, Occasion::SuccessfulHit), IsEmpty());
    EXPECT_EQ(EffectsOf(shield, Occasion::Block).size(), 1u);
    EXPECT_EQ(EffectsOf(shield, Occasion::Destroy).size(), 1u);
    // A shield that is broken must not also show that its time ran out.
    EXPECT_THAT(EffectsOf(shield, Occasion::Expire), IsEmpty());
}

TEST(PowerupViews, NoCloudHangsOverWhoeverIsShielded) {
    TestGame game;
    const PowerupRange range(game);
    range.Use(7100, range.Own());
    // Runner 3 calls the storm, which spares its owner. Of the other three the player is shielded,
    // so clouds are expected over runners 1 and 2 only.
    const Qelm::PowerupEntity& storm = range.Use(7301, *range.Session().GetAllPlayers()[3]);
    game.RunFrames(20);
    std::vector<const Qelm::Entity*> marked;
    for (const ActorEffect* cloud : EffectsOf(storm, Occasion::Target)) marked.push_back(cloud->GetContext().Other);
    const auto& runners = range.Session().GetAllPlayers();
    EXPECT_THAT(marked, testing::UnorderedElementsAre(runners[1], runners[2]));
}

TEST(PowerupViews, ASawCarriesFluffOnceItHasHitUntilItsViewIsUsedAgain) {
    TestGame game;
    const PowerupRange range(game);
    // The fluff is always part of the view and is shown through its alpha, so none means fully
    // transparent and not absent.
    const auto hasFluff = [](const Qelm::PowerupEntity& saw) {
        SceneObject& view = *PowerupActor::GetPowerup(saw.GetId())->GetObject();
        return view.FindByName("Fluff")->GetComponent<SpriteRenderer>()->Color.A > 0;
    };
    const Qelm::PowerupEntity& saw = range.Use(7001, range.Rival());
    const SceneObject* view = PowerupActor::GetPowerup(saw.GetId())->GetObject();
    EXPECT_FALSE(hasFluff(saw));
    ASSERT_TRUE(RunUntilShown(game, saw, Occasion::SuccessfulHit));
    game.RunFrames(1);
    EXPECT_TRUE(hasFluff(saw));
    while (!saw.IsRemoved()) game.RunFrames(1);
    // One more frame after the removal, for the view to go back to the pool.
    game.RunFrames(1);
    const Qelm::PowerupEntity& next = range.Use(7001, range.Rival());
    // Without the same view there would be nothing left over to look for, so the test stops here
    // if the pool hands out another.
    ASSERT_EQ(PowerupActor::GetPowerup(next.GetId())->GetObject(), view);
    EXPECT_FALSE(hasFluff(next));
}

TEST(PowerupViews, AReusedViewFollowsItsNewOwnerInItsNewColours) {
    TestGame game;
    const PowerupRange range(game);
    const PowerupActor* first = PowerupActor::GetPowerup(range.Use(7102, range.Own()).GetId());
    // Long enough for the first balloon to end and its view to become free.
    game.RunFrames(75 + 32);
    const PowerupActor* second = PowerupActor::GetPowerup(range.Use(7104, range.Rival()).GetId());
    ASSERT_EQ(second, first);
    game.RunFrames(10);
    // The view last followed the player, so it has to let go of him and hang near the rival
    // instead.
    EXPECT_NEAR(second->GetTransform().GetPosition().X, GetShownPosition(range.Rival()).X, 1.5);
    // The sprite is named after the type, which shows that the look of 7102 was replaced by that
    // of 7104.
    EXPECT_EQ(second->GetObject()->GetComponentInChildren<SpriteRenderer>()->Sprite->GetName(), "Icons/Powerups/7104");
}

TEST(PowerupViews, EffectsOfOneEventKeepTheirOwnContexts) {
    TestGame game;
    const PowerupRange range(game);
    const Qelm::PowerupEntity& storm = range.Use(7301, *range.Session().GetAllPlayers()[3]);
    game.RunFrames(20);
    // Nobody is shielded this time, so all three runners besides the owner are marked.
    EXPECT_EQ(EffectsOf(storm, Occasion::Target).size(), 3u);
    ASSERT_TRUE(RunUntilShown(game, storm, Occasion::SuccessfulHit));
    // Leaves time for the marks to fade, so that only the hits remain.
    game.RunFrames(25);
    EXPECT_THAT(EffectsOf(storm, Occasion::Target), IsEmpty());
    // Collects whom each hit belongs to. If the effects of one event shared a context, all would
    // name the same runner and the set would hold one entry instead of three.
    std::set<const Qelm::Entity*> struck;
    for (const ActorEffect* hit : EffectsOf(storm, Occasion::Hit)) struck.insert(hit->GetContext().Other);
    EXPECT_EQ(struck.size(), 3u);
}

TEST(PowerupViews, OneMarkMovesWithTheLead) {
    TestGame game;
    const PowerupRange range(game);
    Qelm::PlayerEntity& last = *range.Session().GetAllPlayers()[3];
    const Qelm::PowerupEntity& anvil = range.Use(7400, last);
    ASSERT_TRUE(RunUntilShown(game, anvil, Occasion::Target));
    const ActorEffect* mark = EffectsOf(anvil, Occasion::Target).front();
    // The player leads by default, so the anvil of the last runner aims at him first.
    EXPECT_EQ(mark->GetContext().Other, &range.Own());

    range.Rival().ForceSetPosition(0, Qelm::Units(45, 0.7));
    range.Rival().ApplyStates(0);
    game.RunFrames(3);
    // The mark must be the very same effect with a new target. Ending it and starting another
    // would play its beginning again.
    EXPECT_THAT(EffectsOf(anvil, Occasion::Target), ElementsAre(mark));
    EXPECT_EQ(mark->GetContext().Other, &range.Rival());
}

TEST(PowerupViews, OnlyARivalsTrapIsMarkedAsAThreat) {
    TestGame game;
    const PowerupRange range(game);
    // Both traps lie on the track at once and come from the same type, so the owner is the only
    // difference between them.
    for (Qelm::PlayerEntity* owner : {&range.Own(), &range.Rival()}) {
        SceneObject& view = *PowerupActor::GetPowerup(range.Use(7200, *owner).GetId())->GetObject();
        EXPECT_EQ(view.FindByName("Threat")->GetComponent<Renderer>()->IsWorking(), owner == &range.Rival());
    }
}

TEST(PowerupViews, NothingOnARivalInStealthGivesItAway) {
    TestGame game;
    const PowerupRange range(game);
    const SceneObject& shield = *PowerupActor::GetPowerup(range.Use(7100, range.Rival()).GetId())->GetObject();
    EXPECT_TRUE(shield.GetComponentInChildren<Renderer>());
    range.Use(7601, range.Rival());
    game.RunFrames(3);
    // The search finds only renderers that work, so null means that nothing of the shield is drawn
    // any more.
    EXPECT_FALSE(shield.GetComponentInChildren<Renderer>());
}

TEST(PowerupViews, LowQualityLeavesAHitItsPictureButNoParticles) {
    for (const bool isHigh : {true, false}) {
        TestGame game;
        // Set before the race is built, so that everything made for it already follows the chosen
        // quality.
        Storage::DeviceSettings->SetPerformanceQuality(isHigh);
        const PowerupRange range(game);
        const Qelm::PowerupEntity& saw = range.Use(7001, range.Rival());
        ASSERT_TRUE(RunUntilShown(game, saw, Occasion::SuccessfulHit));
        game.RunFrames(1);
        const SceneObject& hit = *EffectsOf(saw, Occasion::SuccessfulHit).front()->GetObject();
        EXPECT_TRUE(hit.GetComponentInChildren<SpriteRenderer>());
        // The particle system is there at either quality, but at low quality it must stay empty.
        EXPECT_EQ(hit.GetComponentInChildren<ParticleSystem>()->GetParticleCount() > 0, isHigh);
    }
}

TEST(PowerupViews, AHitIsShownWhenOneDisplayedFrameSimulatesTheWholeBlast) {
    TestGame game;
    const PowerupRange range(game);
    const Qelm::PowerupEntity& hunter = range.Use(7402, range.Rival());
    game.RunFrames(72);
    // At 30 simulated frames a second, 200 milliseconds hold six of them. The blast begins and
    // ends between two displayed frames, and its hit has to be shown nevertheless.
    game.World.RunFrame(TimeSpan::FromMilliseconds(200));
    // Makes sure that the missile is really over by now; otherwise the long frame would have
    // tested nothing.
    ASSERT_FALSE(hunter.IsAlive(0));
    EXPECT_TRUE(std::ranges::any_of(ActorEffect::GetAll(), [](auto* effect) { return effect->GetContext().IsHit(); }));
}

TEST(PowerupViews, APassiveShowsItselfWhenItActs) {
    TestGame game;
    const PowerupRange range(game);
    const Qelm::PowerupEntity& bloodlust = range.Use(7804, range.Rival());
    game.RunFrames(3);
    // Merely owning the passive shows nothing.
    EXPECT_THAT(EffectsOf(bloodlust, Occasion::Use), IsEmpty());
    // The rival's saw gives the passive a reason to act.
    range.Use(7001, range.Rival());
    EXPECT_TRUE(RunUntilShown(game, bloodlust, Occasion::Use));
}

// How often each effect and each sound begins, while a runner throws the powerup at another.
std::map<std::string, int> CountWhatPlays(int type, int framesRolledBack) {
    // Rolls the session back after every step by the given number of frames and plays it forward
    // again. Zero gives the undisturbed race that the others are compared with.
    TestGame game;
    RecordedSpeaker speaker;
    Qelm::TestRace race({.runners = 2});
    LooseViews views(race.Session());
    race.SkipCountdown();
    race.Place(1, race.Position() + Qelm::Units(6, 0));
    race.Give(0, type);
    race.Step(30);

    std::map<std::string, int> counts;
    std::vector<ActorEffect*> shown;
    for (int frame = 0; frame < 220; ++frame) {
        // The button is held in the first frame only, so the powerup is used once.
        race.Hold(0, {.Action = frame == 0});
        race.Step();
        // Rewinding and going forward by the same number ends at the frame it started from. The
        // events are passed on only afterwards, so the views see the outcome and not the steps
        // between.
        race.Session().Rewind(framesRolledBack);
        race.Session().FastForward(framesRolledBack);
        views.Flush();
        game.RunFrames(1);
        // Events that a later rollback can still reach have to stay. With 25 frames rolled back at
        // frame 400, the limit passed is 374.
        race.Session().RemoveAllPastEvents(race.Frame() - framesRolledBack - 1);
        for (const ActorEffect* effect : ActorEffect::GetAll()) {
            // An effect counts as begun when it was not there in the frame before, so one that
            // lasts is counted once.
            if (std::ranges::count(shown, effect) == 0)
                ++counts[Format("effect {0}", int(effect->GetContext().Occasion))];
        }
        shown = ActorEffect::GetAll();
    }
    // Put into the same map, so that a single comparison covers effects and sounds.
    counts["sounds"] = static_cast<int>(speaker.Sounds.size());
    return counts;
}

TEST(PowerupViews, ARollbackInEveryFramePlaysNothingTwice) {
    for (const int type : {7001, 7008, 7100, 7301, 7402}) {
        const auto once = CountWhatPlays(type, 0);
        // The entry for sounds is always present, so more than one entry means that at least one
        // effect was seen.
        EXPECT_GT(once.size(), 1u) << type;
        EXPECT_GT(once.at("sounds"), 0) << type;
        // Tries a short rollback and one of nearly a second; both must give exactly the counts of
        // the race without any.
        for (const int frames : {3, 25}) EXPECT_EQ(CountWhatPlays(type, frames), once) << type << ' ' << frames;
    }
}

TEST(PowerupViews, OnABadConnectionEachPowerupHasOneViewAndEachViewItsPowerup) {
    TestGame game;
    Qelm::OnlineRace online({.runners = 3, .bots = 1, .mapId = 1}, {.delay = 120, .jitter = 40, .lossPercent = 10});
    Qelm::OnlineRace::Peer& peer = online.peers.front();
    LooseViews views(peer.race.Session());
    int undone = 0;
    peer.onEvents = [&](std::span<const QelmEvent> events) {
        // Counts the events that were taken back, to prove at the end that the bad connection
        // really caused rollbacks.
        undone += static_cast<int>(std::ranges::count(events, true, &QelmEvent::Rewinded));
        views.Handle(events);
    };
    // The first call runs everything up to frame 300 at once; from there on views and powerups are
    // compared in every frame.
    for (int frame = 300; frame < 1500; ++frame) {
        ASSERT_EQ(online.RunTo(frame), "");
        game.RunFrames(1);
        const auto [powerups, shown] = views.Count();
        // Both sides are sorted by address, so they can be compared one by one, duplicates
        // included.
        ASSERT_THAT(shown, testing::ElementsAreArray(powerups)) << frame;
    }
    EXPECT_GT(undone, 10);
}

TEST(PowerupViews, RaceAfterRaceNeedsNoMoreObjects) {
    TestGame game;
    std::vector<size_t> counts;
    for (int race = 0; race < 4; ++race) {
        StartLocalRace(game);
        game.RunFrames(2);
        counts.push_back(0);
        // Hidden objects count too, because a view waiting in the pool is inactive and a leak
        // would show there first.
        for (const SceneObject* root : GetRootObjects()) {
            counts.back() += root->GetComponentsInChildren<ActorComponent>(Inactive::Include).size();
        }
        const SceneObject& pooled = *LoadingAssets::Instance()->GetObject()->FindByName("Powerups");
        // Taken at the start of each race, so the limit of 12 applies to what half a minute of
        // racing adds to the pool.
        const int prewarmed = pooled.GetChildCount();
        game.RunFor(30);
        EXPECT_LE(pooled.GetChildCount(), prewarmed + 12);
    }
    // Every race must begin with as many actor components as the first; a number that grows means
    // that something of the race before was left behind.
    EXPECT_THAT(counts, testing::Each(counts.front()));
}

}  // namespace
}  // namespace Vantrell::Game
