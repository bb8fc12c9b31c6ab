// What the rules have in store for the local runner: the chances of each category in the drop tables, and how much the
// catch-up helps or holds back. They only read the race, and show "N/A" where it has no answer.
#include "devtools/race/drop_table_views.h"

#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "race/driver/game_controller.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

namespace {

using Qelm::DropTable;
using Qelm::DropTableSet;
using Threshold = Qelm::CatchUpConfig::Threshold;

// Counting on from -2 makes Active -1, Close 0, Far 1 and CatchUp 2. Active is no family of its
// own: GetTable replaces it with the one in force.
enum class TableIndex { None = -2, Active, Close, Far, CatchUp };
constexpr auto DeclaredNames(TableIndex) {
    using enum TableIndex;
    return std::array{std::pair{None, "None"}, std::pair{Active, "Active"}, std::pair{Close, "Close"},
                      std::pair{Far, "Far"}, std::pair{CatchUp, "CatchUp"}};
}

// The span points into the set and copies nothing. Whatever is neither CatchUp nor Close gets the
// Far tables, so None and Active must be dealt with before the call.
std::span<const DropTable> GetFamily(const DropTableSet& set, TableIndex family) {
    // The catch-up has a single table for all places. As a span of one, it goes through the same
    // loops and the same indexing as the others.
    if (family == TableIndex::CatchUp) return {&set.CatchUpTable, 1};
    return family == TableIndex::Close ? set.CloseDropTableByPositionIndex : set.FarDropTableByPositionIndex;
}

// Where the table lies on which the local runner would roll now.
struct DropTablesInfo {
    // Asks the session for the table in force, then looks for that table in the configuration to
    // learn its set and family. Without a race, a valid place or a match, the result is empty: no
    // set, None and place 0.
    static DropTablesInfo Find() {
        const GameController* race = GameController::Instance();
        if (!race) return {};
        Qelm::QelmSession& session = race->Session();
        int place = session.GetRacePositionWithoutTeammate(*race->LocalPlayerEntity, 0);
        if (place < 1 || place > Qelm::QelmSession::MaxNumberOfPlayers) return {};
        const Qelm::PlayerEntity* ahead = session.GetPlayerByRacePosition(place - 1, 0);
        // A runner behind one who has finished counts as first: in place 3, with the second
        // already home, the tables of place 1 are shown.
        if (ahead && ahead->HasFinishedRace(0)) place = 1;

        const DropTable* inForce = session.GetDropTable(*race->LocalPlayerEntity, 0);
        const Qelm::DropTableConfig& config = session.GetConfig().DropTableConfig;
        for (const DropTableSet* set : {&config.DropTable4vs, &config.DropTable2v2}) {
            for (const TableIndex family : {TableIndex::Close, TableIndex::Far, TableIndex::CatchUp}) {
                for (const DropTable& table : GetFamily(*set, family)) {
                    // Compares addresses, not contents, since two families may hold equal chances.
                    // It works only while the session hands out tables of this same configuration
                    // and not copies. A null never matches.
                    if (&table == inForce) return {set, family, place};
                }
            }
        }
        return {};
    }

    // That of the runner's place in any family; null when there is none.
    const DropTable* GetTable(TableIndex family) const {
        if (!Set || family == TableIndex::None) return nullptr;
        // InForce is a real family here, because Find fills it together with Set.
        const auto tables = GetFamily(*Set, family == TableIndex::Active ? InForce : family);
        // The remainder keeps the index inside a family with fewer tables than places: with three
        // tables, place 4 gives (4 - 1) % 3 = 0, the first one. An empty family must be caught
        // before, or this would divide by zero.
        return tables.empty() ? nullptr : &tables[(Place - 1) % tables.size()];
    }

    const DropTableSet* Set = nullptr;
    TableIndex InForce = TableIndex::None;
    int Place = 0;
};

// One family of tables, for the categories below it.
class DropTableView final : public Component {
public:
    static const ObjectType<DropTableView> Type;
    const DropTable* GetTable() const { return _shown; }

private:
    void OnFrame() override {
        const DropTablesInfo info = DropTablesInfo::Find();
        _shown = info.GetTable(_table);
        // Find never reports Active, so the object shows only for a view set to the very family in
        // force, or for one set to None while no table is found.
        if (_whileInForce) _whileInForce->SetActive(info.InForce == _table);
    }

    TableIndex _table = TableIndex::None;
    Ref<SceneObject> _whileInForce;

    // Renewed in each OnFrame and null when there is no table. The categories read it in
    // OnLateFrame, after the views have had their turn.
    const DropTable* _shown = nullptr;
};

const ObjectType<DropTableView> DropTableView::Type{
    "DropTableView",
    Field<&DropTableView::_table>(),
    Field<&DropTableView::_whileInForce>(),
};

// On a label.
class DropTableCategory final : public Component {
public:
    static const ObjectType<DropTableCategory> Type;

private:
    void OnLateFrame() override {
        const auto* view = GetObject()->GetComponentInParent<DropTableView>();
        const DropTable* table = view ? view->GetTable() : nullptr;
        // The weights need not add up to 100, so the label shows a share of the sum: 30 out of 120
        // reads "25%". The test of the sum also prevents a division by zero.
        const auto weight = table && table->Sum() > 0 ? table->TryGet(_category) : std::nullopt;
        GetComponent<Text>()->SetText(weight ? Format("{0:0}%", 100.0 * *weight / table->Sum()) : "N/A");
    }

    Qelm::PowerupCategory _category = Qelm::PowerupCategory::None;
};

const ObjectType<DropTableCategory> DropTableCategory::Type{"DropTableCategory",
                                                            Field<&DropTableCategory::_category>()};

// Writes the threshold that applies to the local runner into five labels.
class CatchUpInfo final : public Component {
public:
    static const ObjectType<CatchUpInfo> Type;

private:
    void OnFrame() override {
        const GameController* race = GameController::Instance();
        // Without a race the labels keep the text they had.
        if (!race) return;
        const Qelm::CatchUpConfig& config = race->Session().GetConfig().CatchUpConfig;
        const Threshold& threshold = config.GetActiveThreshold(*race->LocalPlayerEntity, race->Session(), 0);
        // The configuration decides who counts as leader, which can differ from the place in the
        // race. Here it only picks the color of the distance.
        const bool leads = config.DetermineActingLeader(race->Session(), 0) == race->LocalPlayerEntity;
        _distance->SetText(FormatDistance(threshold.Distance, leads));
        _acceleration->SetText(ConvertToPercentage(threshold.Acceleration));
        _effectTimer->SetText(ConvertToPercentage(threshold.EffectTimer));
        _activeCharge->SetText(ConvertToPercentage(threshold.ActiveAbilityCharge));
        _passiveCharge->SetText(ConvertToPercentage(threshold.PassiveAbilityCharge));
    }

    Ref<Text> _distance, _acceleration, _effectTimer, _activeCharge, _passiveCharge;
};

const ObjectType<CatchUpInfo> CatchUpInfo::Type{
    "CatchUpInfo",
    Required<&CatchUpInfo::_distance>(),
    Required<&CatchUpInfo::_acceleration>(),
    Required<&CatchUpInfo::_effectTimer>(),
    Required<&CatchUpInfo::_activeCharge>(),
    Required<&CatchUpInfo::_passiveCharge>(),
};

}  // namespace

std::string FormatDistance(NOX::Fixed distance, bool leads) {
    if (distance == 0) return "0";
    return Format("<color={0}>{1:0}</color>", leads ? "green" : "red", NOX::FixedMath::ToFloat(distance));
}

std::string ConvertToPercentage(NOX::Fixed factor) {
    // Only exactly 1 gives the dash. A factor of 1.001 is rounded for display and reads "+0%".
    if (factor == NOX::FixedMath::One) return "-";
    const float percent = NOX::FixedMath::ToFloat(factor - NOX::FixedMath::One) * 100;
    // A negative number brings its own sign, so only the plus is added by hand: 0.8 becomes
    // "-20%".
    return Format("{0}{1:0}%", percent > 0 ? "+" : "", percent);
}

}  // namespace Vantrell::Game
