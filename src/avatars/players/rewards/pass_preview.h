// A close look at one product, for the season pass and other rewards. A screen has a panel for each kind of preview
// (Widgets/PassPreview has all five); all hear every request, and the one of that kind shows itself.
//   PassPreview::Preview(productId, amount);
#pragma once

#include <array>
#include <vector>

#include "avatars/presenter/ui_animal.h"
#include "model/season/battle_pass.h"
#include "platform/canvas/image.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

enum class PreviewType : int { StaticImage, Accessory, Animation, InGameVfx, PodiumVfx };
constexpr auto DeclaredNames(PreviewType) {
    using enum PreviewType;
    return std::array{std::pair{StaticImage, "StaticImage"}, std::pair{Accessory, "Accessory"},
                      std::pair{Animation, "Animation"}, std::pair{InGameVfx, "InGameVfx"},
                      std::pair{PodiumVfx, "PodiumVfx"}};
}

enum class PassRewardType : int { Free, Premium, Base, Repeating };

// How the mannequin is moved, in its own units, and enlarged, so that what it wears is in view.
struct AccessoryOffset {
    Vector3 Offset;
    Vector3 Scale{1, 1, 1};
    static constexpr auto Fields() {
        return FieldList(Field<&AccessoryOffset::Offset>(), Field<&AccessoryOffset::Scale>());
    }
};

struct AccessoryOffsetMap {
    AccessoryOffset HatOffset, EyewearOffset, ChestOffset, FeetOffset;
    static constexpr auto Fields() {
        using Map = AccessoryOffsetMap;
        return FieldList(Field<&Map::HatOffset>(), Field<&Map::EyewearOffset>(), Field<&Map::ChestOffset>(),
                         Field<&Map::FeetOffset>());
    }
};

class PassPreview final : public Component {
public:
    static const ObjectType<PassPreview> Type;

    struct Request {
        int ProductId = -1;
        int Amount = 0;
        int StepId = -1;  // of the pass's tier; -1 for another reward
        PassRewardType RewardType = PassRewardType::Free;
    };

    static void Preview(int productId, int amount);
    static void PreviewRunnerPassReward(int productId, int amount, const BattlePassSlot& slot,
                                        PassRewardType rewardType);
    static const Request& LastPreviewed();

    static PreviewType GetPreviewTypeFromProductId(int productId);
    static int IconOverride(int productId);  // coins and gems are pictured as a pack of them

    // For its buttons: its product once more, as it runs in a race, and back.
    void ShowIngamePreview() { OnShowPreview.Raise(PreviewType::InGameVfx, _shown); }
    void ShowAccessoryPreview() { OnShowPreview.Raise(GetPreviewTypeFromProductId(_shown.ProductId), _shown); }

    static inline Event<PreviewType, Request> OnShowPreview, OnShowPreviewRunnerPass;

private:
    void OnCreate() override;
    void OnDestroy() override { _subscriptions.clear(); }
    void ShowPreview(PreviewType type, const Request& request);
    void ShowWords(int productId);
    void PoseAnimal();
    void SetMannequinPositionAndScale();

    PreviewType _previewType = PreviewType::StaticImage;
    Ref<LocalizedText> _title, _category, _descriptionText;
    Ref<SceneObject> _descriptionContainer;
    Ref<Text> _quantityLabel;
    Ref<UIAnimal> _uiAnimal;
    Ref<Image> _image;
    AccessoryOffsetMap _accessoryOffset;

    Request _shown;
    std::vector<Subscription> _subscriptions;
};

}  // namespace Vantrell::Game
