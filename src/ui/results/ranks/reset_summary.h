// The show of a season's reset: row after row runs down to what it may keep, the legendary total takes up the
// difference, and paw tokens come whenever that total reaches the next step of the table of compensations.
#pragma once

#include <string>
#include <vector>

#include "platform/canvas/image.h"
#include "platform/text/localized_text.h"
#include "ui/results/pacing.h"
#include "ui/results/ranks/rank_emblem.h"

namespace Vantrell::Game {

// An animal or a team. The first label names the animal or the player.
class RankResetRow final : public Component {
public:
    static const ObjectType<RankResetRow> Type;

    void SetAnimal(int animalId, int legendaryTrophies);
    void SetTeam(const std::string& playerName, const std::string& duosName, int iconIdPlayer, int iconIdDuos,
                 int legendaryMedals);

    int GetLegendary() const { return _legendary; }
    int GetTotal() const;
    void ShowAmount(int amount) { _textAmount->SetText(std::to_string(amount)); }
    SceneObject& GetFloatingTextParentRect() const { return *_textAmount->GetObject(); }

private:
    Ref<Image> _icon, _iconDuos;
    Ref<Text> _textPlayer, _textDuosPlayer, _textAmount;

    int _legendary = 0, _kept = 0;
};

class RankResetSummaryView final : public Component {
public:
    static const ObjectType<RankResetSummaryView> Type;

    // The rows come right after the element of the sequence that is named "Animals" or "Duos Team".
    void StartSummaryView(RankKind kind, const std::vector<Ref<SceneObject>>& rows);
    void SkipSequence() { _skipCurrentSequence = _hasShownFirstResetEntity; }  // of the element whose turn it is
    bool SequenceComplete() const { return _isComplete; }

    static int GetTrophiesPawtokenReward(int amount);
    static int GetMedalsPawtokenReward(int amount);

private:
    Routine Show(RankKind kind, std::vector<Ref<SceneObject>> elements);
    Routine CountRow(RankKind kind, Ref<RankResetRow> row);
    void ShowLegendary(RankKind kind, int amount);
    std::function<bool()> IsSkipped() const;

    std::vector<Ref<SceneObject>> _showSequenceTrophyReset, _showSequenceDuos;
    float _showDelay = 0.5f, _tickDuration = 1, _tokenTickDuration = 0.5f, _delayBetweenAnimals = 0.25f;
    Ref<LocalizedText> _legendaryTrophiesReward, _legendaryMedalsReward, _pawtokensReward;

    int _legendaryTrophies = 0, _legendaryMedals = 0;  // as shown
    int _pawtokensDue = 0, _pawtokensShown = 0;
    RoutineHandle _show, _tokenCount;
    bool _skipCurrentSequence = false, _hasShownFirstResetEntity = false, _isComplete = false;
};

}  // namespace Vantrell::Game
