// For scene files: the editor of a new clan's banner. The player picks one of its four parts, and for that a symbol and
// a colour. It works on a copy, which only Apply hands to the form that it lies in.
#include "foundation/format.h"
#include "model/social/clans.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/place_tweens.h"
#include "ui/social/clans/forms/clan_choice.h"
#include "ui/social/clans/forms/clan_create.h"
#include "widgets/sprites/clan_banner_parts.h"

namespace Vantrell::Game {

namespace {

// Describes one part of the banner through pointers to members, so that the same code can read and
// change the symbol and colour of any part. Sprites leads to the mapper with the pictures for that
// part's symbols.
struct BannerCustomizeFeature {
    const char *Name, *Term;
    int Emblem::*Symbol, Emblem::*Color;
    Ref<Core::Utils::Mappers::IntSpriteMapper> ClanBannerResourceMapper::*Sprites;
};

using BannerParts = ClanBannerResourceMapper;
// The order is that of the feature buttons, and Refresh takes a part's position here as the index
// of its button. A new part needs only a new row.
constexpr BannerCustomizeFeature bannerFeatures[] = {
    {"BannerShape", "CLANS/BANNER_SHAPE", &Emblem::ShapeSymbol, &Emblem::ShapeColor, &BannerParts::ShapeSymbols},
    {"BackgroundPattern", "CLANS/BANNER_PATTERN", &Emblem::PatternSymbol, &Emblem::PatternColor, &BannerParts::Pattern},
    {"IconCutout", "CLANS/BANNER_CUTOUT", &Emblem::BannerSymbol, &Emblem::BannerColor, &BannerParts::Banner},
    {"Icon", "CLANS/BANNER_ICON", &Emblem::IconSymbol, &Emblem::IconColor, &BannerParts::IconSymbol},
};

}  // namespace

// Keeps the edited banner in _emblem and the chosen part in _feature. Clicks on symbols, colours
// and shuffle all go through Change, which stores the new banner and redraws every button from it.
class ClanBannerEdit final : public Component {
public:
    static const ObjectType<ClanBannerEdit> Type;

    // Replaces the whole banner, but leaves the chosen part and its symbol buttons as they are.
    void OnShuffleClick() { Change(Clans::GetRandomEmblem()); }
    void OnApplyClick() { GetForm().OnApplyBannerClicked(_emblem); }
    void OnBackClick() { GetForm().OnBackFromBannerSelectClicked(); }

private:
    using Choices = std::vector<Ref<ClanChoice>>;

    // Looked up at each use, and dereferenced at once, so the editor must lie below a ClanCreate
    // in the scene.
    ClanCreate& GetForm() const { return *GetObject()->GetComponentInParent<ClanCreate>(); }

    void OnCreate() override {
        for (const BannerCustomizeFeature& feature : bannerFeatures) {
            // Capturing the feature by reference is sound because it refers to the constant array,
            // which outlives every button.
            _featureButtons.emplace_back(ClanChoice::Create(*_featureButton, *_featureContainer, feature.Name,
                                                            [this, &feature] { SelectFeature(feature); }));
            _featureButtons.back()->SetCaption(feature.Term);
        }
        // Keys are tried from 0 up to the first without a colour, so they must have no gaps: with
        // 0, 1 and 3, only two buttons are made. This also keeps a button's index equal to its
        // key, as Select needs.
        for (int key = 0; const auto color = BannerParts::Instance().ColorMapper->TryGet(key); ++key) {
            _colorButtons.emplace_back(ClanChoice::Create(*_colorButton, *_colorContainer, Format("Color{0}", key),
                                                          [this, key] { Change(_feature->Color, key); }));
            _colorButtons.back()->SetColor(*color);
        }
    }
    void OnEnable() override {
        // Starting from the form's banner drops changes that weren't applied last time. It must
        // come before SelectFeature, which draws from _emblem.
        _emblem = GetForm().GetEmblem();
        SelectFeature(bannerFeatures[0]);
    }

    void SelectFeature(const BannerCustomizeFeature& feature) {
        _feature = &feature;
        // The parts differ in their symbols, so these buttons are made anew. The list is emptied
        // by the exchange, so it holds no pointers to destroyed buttons.
        for (ClanChoice* button : std::exchange(_spriteButtons, {})) button->GetObject()->DestroyNow();
        for (int key = 0; const auto sprite = (BannerParts::Instance().*feature.Sprites)->TryGet(key); ++key) {
            _spriteButtons.emplace_back(ClanChoice::Create(*_spriteButton, *_spriteContainer, Format("Symbol{0}", key),
                                                           [this, key] { Change(_feature->Symbol, key); }));
            _spriteButtons.back()->SetSprite(*sprite);
        }
        Refresh();
    }

    void Change(int Emblem::*field, int key) {
        // Changes one field of a copy and passes it on, so that single choices and the shuffle
        // share one way of storing, redrawing and swinging.
        Emblem changed = _emblem;
        changed.*field = key;
        Change(changed);
    }
    void Change(const Emblem& emblem) {
        _emblem = emblem;
        Refresh();
        // Finishes a swing still under way, so that the next starts from rest; otherwise quick
        // clicks could leave the banner tilted.
        _swing.Complete();
        _swing = Punch(*_swinging, PunchDimension::Rotation, {0, 0, 5}, 0.6f, 6);
    }

    void Refresh() {
        const BannerParts& parts = BannerParts::Instance();
        // Each feature button shows its own part in the present symbol and colour, so all four are
        // renewed, not just the chosen one.
        for (size_t i = 0; i < std::size(bannerFeatures); ++i) {
            const BannerCustomizeFeature& feature = bannerFeatures[i];
            _featureButtons[i]->SetSprite((parts.*feature.Sprites)->Get(_emblem.*feature.Symbol));
            _featureButtons[i]->SetColor(parts.ColorMapper->Get(_emblem.*feature.Color));
        }
        // The distance from the start of the array is the index: for Icon, the fourth row, it is
        // 3.
        Select(_featureButtons, static_cast<int>(_feature - bannerFeatures));
        Select(_spriteButtons, _emblem.*_feature->Symbol);
        Select(_colorButtons, _emblem.*_feature->Color);
        _clanSetBannerView->SetBannerView(_emblem);
    }
    static void Select(const Choices& buttons, int index) {
        // Visits every button, so the former choice loses its marker. An index that no button has
        // leaves none selected.
        for (int i = 0; i < std::ssize(buttons); ++i) buttons[i]->SetSelected(i == index);
    }

    Ref<SceneObject> _featureButton, _spriteButton, _colorButton;  // templates
    Ref<SceneObject> _featureContainer, _spriteContainer, _colorContainer;
    Ref<ClanSetBannerView> _clanSetBannerView;
    Ref<Transform> _swinging;  // at each change

    Emblem _emblem;
    // Points into bannerFeatures and is never null, so the click handlers use it without a check.
    const BannerCustomizeFeature* _feature = bannerFeatures;
    Choices _featureButtons, _spriteButtons, _colorButtons;
    Tween _swing;
};

const ObjectType<ClanBannerEdit> ClanBannerEdit::Type{
    "ClanBannerEdit",
    Required<&ClanBannerEdit::_featureButton>(),
    Required<&ClanBannerEdit::_spriteButton>(),
    Required<&ClanBannerEdit::_colorButton>(),
    Required<&ClanBannerEdit::_featureContainer>(),
    Required<&ClanBannerEdit::_spriteContainer>(),
    Required<&ClanBannerEdit::_colorContainer>(),
    Field<&ClanBannerEdit::_clanSetBannerView>(),
    Field<&ClanBannerEdit::_swinging>(),
    Operation<&ClanBannerEdit::OnShuffleClick>(),
    Operation<&ClanBannerEdit::OnApplyClick>(),
    Operation<&ClanBannerEdit::OnBackClick>(),
};

}  // namespace Vantrell::Game
