/*
 * Describes the catalogue's objects to the loader and gives them their names, checks and defaults.
 * Each Type lists the fields of one class and names the Type of its base, so an accessory also
 * carries the id and glow settings of the classes above it. The accessory constructors fill in
 * which particle slots each kind covers before any field is read. Titles are looked up by id
 * through the text service, and ToString builds on them.
 */
#include "avatars/catalogue/catalogue_objects.h"

#include <algorithm>

#include "foundation/format.h"
#include "foundation/services/text_lookup.h"
#include "model/items/item_kinds.h"
#include "platform/objects/object_fields.h"
#include "simulation/player_data/item_terms.h"

namespace Vantrell::Game {

// The id is Required since both the title and the catalogue's lookup go by it. The Types in this
// file are built in the order in which they stand, so a base has to come before the Types that
// name it.
const ObjectType<IdObject> IdObject::Type{"IdObject", Required<&IdObject::Id>()};
const ObjectType<GlowObject> GlowObject::Type{"GlowObject", IdObject::Type, Field<&GlowObject::GlowSettings>()};

const ObjectType<AnimalObject> AnimalObject::Type{
    "AnimalObject",
    IdObject::Type,
    Required<&AnimalObject::Template>(),
    Field<&AnimalObject::BoneScale>(),
    Field<&AnimalObject::IngameEyeLidClip>(),
    Field<&AnimalObject::SkinIds>(),
};

// Template and Colors are both optional by themselves, but a skin can't do without the two. Field
// can't express that, so Check does.
const ObjectType<AnimalSkinObject> AnimalSkinObject::Type{
    "AnimalSkinObject",
    GlowObject::Type,
    Field<&AnimalSkinObject::Template>(),
    Field<&AnimalSkinObject::Colors>(),
    Field<&AnimalSkinObject::SkinColor>(),
    Field<&AnimalSkinObject::OutlineColor>(),
    CheckedBy<&AnimalSkinObject::Check>(),
};

// The shared part of the four accessory kinds below. Template is Required here, unlike in a skin,
// which may come with colours alone.
const ObjectType<AccessoryObject> AccessoryObject::Type{
    "AccessoryObject",
    GlowObject::Type,
    Required<&AccessoryObject::Template>(),
    Field<&AccessoryObject::BlocksParticles>(),
};

// With its bases this Type covers the id, the glow, the template and the blocked slots as well as
// the three fields listed here.
const ObjectType<AccessoryHeadObject> AccessoryHeadObject::Type{
    "AccessoryHeadObject",
    AccessoryObject::Type,
    Field<&AccessoryHeadObject::AttachmentBone>(),
    Field<&AccessoryHeadObject::Scalp>(),
    Field<&AccessoryHeadObject::EarLift>(),
};

const ObjectType<AccessoryFaceObject> AccessoryFaceObject::Type{"AccessoryFaceObject", AccessoryObject::Type,
                                                                Field<&AccessoryFaceObject::AttachmentBone>()};
const ObjectType<AccessoryBodyObject> AccessoryBodyObject::Type{"AccessoryBodyObject", AccessoryObject::Type,
                                                                Field<&AccessoryBodyObject::HideTail>(),
                                                                Field<&AccessoryBodyObject::IsOnBack>()};
const ObjectType<AccessoryFeetObject> AccessoryFeetObject::Type{"AccessoryFeetObject", AccessoryObject::Type,
                                                                Field<&AccessoryFeetObject::HideFeet>()};
const ObjectType<PodiumEffectObject> PodiumEffectObject::Type{"PodiumEffectObject", IdObject::Type,
                                                              Required<&PodiumEffectObject::Template>()};
const ObjectType<WinAnimationObject> WinAnimationObject::Type{
    "WinAnimationObject", IdObject::Type, Required<&WinAnimationObject::Pre>(), Required<&WinAnimationObject::Loop>(),
    Field<&WinAnimationObject::Props>()};

// Empty if the text service has no translation for the item's name.
std::optional<std::string> IdObject::FindTitle() const { return Current<TextLookup>().Translate(NameTermOf(Id)); }

// Puts the id behind the title, so that items with the same title can be told apart. An item
// without one reads like "Unnamed Kind (1234)", with its kind's name in the middle.
std::string IdObject::ToString() const {
    return Format("{0} ({1})", FindTitle().value_or(Format("Unnamed {0}", GetKindName())), Id);
}

// A default skin has the same id as its animal, so the title found is the animal's name and is
// shown as "Default Skin (name)". Other skins, and those without a title, use the base's form.
std::string AnimalSkinObject::ToString() const {
    const auto title = FindTitle();
    return title && ItemKinds::IsAnimal(Id) ? Format("Default Skin ({0})", *title) : IdObject::ToString();
}

// Fails only if GetColors finds nothing. The mistake is noted under Template, and its text names
// Colors as the other way out.
void AnimalSkinObject::Check(JsonMistakes& mistakes) const {
    if (!GetColors()) mistakes.Add("Template", "a skin needs this or Colors");
}

// The parameter only picks the overload for this enum and its value isn't read.
std::span<const std::pair<AnimalParticleSlot, const char*>> DeclaredNames(AnimalParticleSlot) {
    using enum AnimalParticleSlot;
    // Static, because the span that is returned points into this table and has to stay valid after
    // the call. A new slot needs its own pair here to have a name.
    static constexpr std::pair<AnimalParticleSlot, const char*> names[] = {
        {None, "None"},
        {ParSysHair, "ParSysHair"},
        {ParSysLEar, "ParSysLEar"},
        {ParSysREar, "ParSysREar"},
        {ParSysScalp, "ParSysScalp"},
        {ParSysEyes, "ParSysEyes"},
        {ParSysRArmUpper, "ParSysRArmUpper"},
        {ParSysLArmUpper, "ParSysLArmUpper"},
        {ParSysRArmLower, "ParSysRArmLower"},
        {ParSysLArmLower, "ParSysLArmLower"},
        {ParSysRArmPalm, "ParSysRArmPalm"},
        {ParSysLArmPalm, "ParSysLArmPalm"},
        {ParSysTorso, "ParSysTorso"},
        {ParSysPelvis, "ParSysPelvis"},
        {ParSysRLegAnkle, "ParSysRLegAnkle"},
        {ParSysLLegAnkle, "ParSysLLegAnkle"},
        {ParSysRLegFoot, "ParSysRLegFoot"},
        {ParSysLLegFoot, "ParSysLLegFoot"},
    };
    return names;
}

bool AccessoryObject::HasTransparency() const {
    // One see-through end of the gradient is enough: a top alpha of 1 with a bottom alpha of 0.5
    // counts.
    const auto isSeeThrough = [](const Swatch& swatch) { return swatch.Top.A < 1 || swatch.Bottom.A < 1; };
    // An accessory without a template counts as opaque.
    return Template && std::ranges::any_of(Template->GetPalette()->GetSwatches(), isSeeThrough);
}

// A default that the object's own data can replace, as BlocksParticles is a Field of
// AccessoryObject. Headgear covers the hair, both ears and the scalp.
AccessoryHeadObject::AccessoryHeadObject() {
    using enum AnimalParticleSlot;
    BlocksParticles = {ParSysHair, ParSysLEar, ParSysREar, ParSysScalp};
}

// Only the eyes, so particles on the hair and ears still show around a face accessory.
AccessoryFaceObject::AccessoryFaceObject() { BlocksParticles = {AnimalParticleSlot::ParSysEyes}; }

AccessoryBodyObject::AccessoryBodyObject() {
    using enum AnimalParticleSlot;
    // Covers the upper arms and the trunk. The lower arms and palms are left out, so their
    // particles stay visible.
    BlocksParticles = {ParSysRArmUpper, ParSysLArmUpper, ParSysTorso, ParSysPelvis};
}

AccessoryFeetObject::AccessoryFeetObject() {
    using enum AnimalParticleSlot;
    // Ankles and feet on both sides. A slot added for one side needs its partner, or the effect
    // would show on one leg only.
    BlocksParticles = {ParSysRLegAnkle, ParSysLLegAnkle, ParSysRLegFoot, ParSysLLegFoot};
}

}  // namespace Vantrell::Game
