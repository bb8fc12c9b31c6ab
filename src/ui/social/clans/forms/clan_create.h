// The form that founds a clan. Its banner is the model's RandomEmblem, which the banner editor replaces.
#pragma once

#include "app/online/purchase_guard.h"
#include "avatars/players/names/clan_banner.h"
#include "ui/social/clans/clans_screen.h"
#include "ui/social/clans/forms/clan_form.h"

namespace Vantrell::Game {

class CostCurrency;

// The two banners above the animals: those of the player's clan, or of the one that the player might found.
class ClanShowCaseBannersView final : public ClanSceneComponent {
public:
    static const ObjectType<ClanShowCaseBannersView> Type;
    void SetBanners();

private:
    void OnStart() override;

    Ref<ClanSetBannerView> _leftBanner, _rightBanner;
    Subscription _contexts;
};

class ClanCreate final : public ClanTermsForm {
public:
    static const ObjectType<ClanCreate> Type;

    void OnInputFieldChanged() override;
    void OnCreateClanClick();

    const Emblem& GetEmblem() const;
    void OnEditBannerClicked() { ShowBannerEditor(true); }
    void OnApplyBannerClicked(const Emblem& emblem);
    void OnBackFromBannerSelectClicked() { ShowBannerEditor(false); }

private:
    void OnEnable() override;
    void OnDisable() override;
    bool CanSubmit() const override;
    void Refresh() override;
    void ShowBannerEditor(bool isShown);

    Ref<TextField> _nameInput;
    Ref<CostCurrency> _cost;
    Ref<ClanSetBannerView> _bannerView;
    Ref<ClanShowCaseBannersView> _showcaseBanners;
    Ref<SceneObject> _bannerEditor, _bannerPreview, _showcase;  // the preview takes the showcase's place

    std::string _clanName;
    PurchaseGuard _purchase;
    std::vector<Subscription> _subscriptions;
};

}  // namespace Vantrell::Game
