// For scene files: what shows one detail of the clan that its screen is about.
//   {"component": "ClanDetailView", "_shows": "Trophies"}   beside a LocalizedText
#include "avatars/players/names/clan_banner.h"
#include "foundation/format.h"
#include "foundation/text/local_numbers.h"
#include "model/social/clans.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "ui/social/clans/clan_routers.h"
#include "ui/social/clans/clan_words.h"
#include "widgets/labels/player_words.h"

namespace Vantrell::Game {

// Turns one detail of the routed clan into the parameter of a label, and hands the clan's emblem
// to a banner. A table pairs each kind of detail with its name and with the function that formats
// it; a label looks up its row whenever the data changes. A new kind needs both an enumerator and
// a row in the table, since the lookup takes for granted that it finds one.
enum class ClanDetail { Name, Trophies, RequiredTrophies, OpenClosed, Language, Tags, Motd, CreationDate, Members };

namespace {

// Lambdas without captures convert to plain function pointers, which lets the whole table be
// constexpr.
struct DetailFormatter {
    ClanDetail Detail;
    const char* Name;
    std::string (*Format)(const ClanDetails&);  // gives markup or a term
};

constexpr DetailFormatter detailFormatters[] = {
    {ClanDetail::Name, "Name", [](const ClanDetails& clan) { return VerbatimName(clan.ClanState.Name); }},
    {ClanDetail::Trophies, "Trophies", [](const ClanDetails& clan) { return std::to_string(clan.Rating); }},
    {ClanDetail::RequiredTrophies, "RequiredTrophies",
     [](const ClanDetails& clan) { return std::to_string(clan.TrophiesRequiredToJoin); }},
    {ClanDetail::OpenClosed, "OpenClosed", [](const ClanDetails& clan) { return ClanTypeTerm(clan.Open); }},
    {ClanDetail::Language, "Language",
     [](const ClanDetails& clan) {
         // The first of the clan's languages counts; a clan without any gets the first of the
         // list.
         const std::string language(clan.Languages.empty() ? Clans::LANGUAGE_LIST[0] : clan.Languages[0]);
         const std::string term = ClanLanguageTerm(language);
         // A language that has no term is shown as the clan's data spells it, not as a key without
         // a text.
         return IsKnownTerm(term) ? term : VerbatimName(language);
     }},
    {ClanDetail::Tags, "Tags", [](const ClanDetails& clan) { return ClanTagLine(clan.Tags); }},
    {ClanDetail::Motd, "Motd",
     [](const ClanDetails& clan) -> std::string {
         return clan.MessageOfTheDay.Text.empty() ? "CLANS/NO_MOTD" : ShownMotd(clan.MessageOfTheDay.Text);
     }},
    {ClanDetail::CreationDate, "CreationDate",
     [](const ClanDetails& clan) {
         // CreationTime counts seconds from the Unix epoch, so 86400 stands for 2 January 1970 in
         // UTC.
         return LocalMoment(DateTime::UnixEpoch + TimeSpan::FromSeconds(clan.CreationTime), MomentForm::Date);
     }},
    {ClanDetail::Members, "Members",
     [](const ClanDetails& clan) { return Format("{0}/{1}", clan.NumberOfMembers, Clans::MaxClanMembers); }},
};

}  // namespace

// The argument's value isn't used, its type picks the overload. The names are taken from the table
// of formatters, so there is no second list to keep in step.
constexpr auto DeclaredNames(ClanDetail) {
    std::array<std::pair<ClanDetail, const char*>, std::size(detailFormatters)> names{};
    for (size_t i = 0; i < names.size(); ++i) names[i] = {detailFormatters[i].Detail, detailFormatters[i].Name};
    return names;
}

// The label's term has the parameter VALUE, which stays empty until there are details; members are counted from 0.
class ClanDetailView final : public DataRouterView<RoutedClan> {
public:
    static const ObjectType<ClanDetailView> Type;

private:
    void OnDataChanged() override {
        // The result of find is dereferenced unchecked, which holds as long as each enumerator has
        // its row.
        const DetailFormatter& formatter = *std::ranges::find(detailFormatters, _shows, &DetailFormatter::Detail);
        // A copy, so that emplace below leaves the router's value as it is.
        RoutedClan clan = Router->Get();
        // A default clan goes through the same formatter, which is how this label gets its count
        // and its maximum before there are details.
        if (!clan && _shows == ClanDetail::Members) clan.emplace();
        GetComponent<LocalizedText>()->SetParameter("VALUE", clan ? formatter.Format(*clan) : "");
    }

    ClanDetail _shows = ClanDetail::Name;
};

const ObjectType<ClanDetailView> ClanDetailView::Type{"ClanDetailView", Field<&ClanDetailView::_shows>()};

// Beside a ClanSetBannerView.
class ClanInspectClanBannerView final : public DataRouterView<RoutedClan> {
public:
    static const ObjectType<ClanInspectClanBannerView> Type;

private:
    void OnDataChanged() override {
        // Until there are details the banner stays as it was.
        if (Router->Get()) GetComponent<ClanSetBannerView>()->SetBannerView(Router->Get()->ClanState.Emblem);
    }
};

const ObjectType<ClanInspectClanBannerView> ClanInspectClanBannerView::Type{"ClanInspectClanBannerView"};

}  // namespace Vantrell::Game
