/*
 * Binds an animal's object tree to typed fields for its renderers and bones, and counts the uses
 * of catalogue objects. MapBonesAndRenderers comes first and fills the fields by node name;
 * dressing then works through them, and GetAllActiveRenderers tells which renderers are left to
 * draw, merged or not. ConstructedAnimal carries the ids of what is worn: its start adds a use for
 * each, and its end takes the same ones back.
 */
#include "avatars/builder/animal_mesh.h"

#include "avatars/catalogue/resource_cache.h"
#include "foundation/log.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

AnimalRigConfig AnimalRigConfig::Of(const Qelm::AnimalState& state) {
    // The values go by position, so they must keep the order in which the struct declares its
    // fields. These are all ints, and the compiler would accept two that were swapped.
    return {state.id, state.Chest(), state.Eyewear(), state.Feet(), state.Head(), state.Skin(), state.PodiumEffect()};
}

void AnimalRigConfig::CountUses(int change) const {
    const std::pair<const AnyObjectType&, int> items[] = {
        {AnimalObject::Type, AnimalId},
        {AnimalSkinObject::Type, SkinId},
        {AccessoryBodyObject::Type, BodyId},
        {AccessoryFaceObject::Type, FacewearId},
        {AccessoryFeetObject::Type, FeetId},
        {AccessoryHeadObject::Type, HeadId},
        {PodiumEffectObject::Type, PodiumEffectId},
    };
    // An empty slot passes a change of 0. For a rig with animal 5, skin 5 and nothing else, a
    // change of 1 counts one use of each and 0 for the other five.
    for (const auto& [type, id] : items) ResourceAllocationTracker::Count(type, id, id > 0 ? change : 0);
}

std::string AnimalRigConfig::ToString() const {
    return Format(
        "AnimalId: {0}\nBodyId: {1}\nFacewearId: {2}\nFeetId: {3}\nHeadId: {4}\nPodiumEffectId: {5}\nSkinId: {6}",
        AnimalId, BodyId, FacewearId, FeetId, HeadId, PodiumEffectId, SkinId);
}

const ObjectType<ConstructedAnimal> ConstructedAnimal::Type{"ConstructedAnimal"};
const ObjectType<ExcludeFromOutline> ExcludeFromOutline::Type{"ExcludeFromOutline"};
const ObjectType<AnimalMesh> AnimalMesh::Type{"AnimalMesh"};

void ConstructedAnimal::OnStart() {
    // A copy, because Rig is public and may change later, while OnDestroy has to give back exactly
    // the ids that were counted here.
    _registered = Rig;
    Rig.RegisterResources();
}

// One that goes before it has started gives back nothing, or it would unload what other rigs still use.
void ConstructedAnimal::OnDestroy() {
    if (_registered) _registered->UnregisterResources();
}

Transform* AnimalMesh::BoneLocators::HeadBones::Get(HeadBone bone) const {
    switch (bone) {
        case HeadBone::Facewear:
            return Facewear;
        case HeadBone::HatBig:
            return HatBig;
        case HeadBone::HatSmall:
            return HatSmall;
        case HeadBone::Root:
            return Root;
        case HeadBone::None:
            break;
    }
    // None ends here too. Callers have to expect null, as Dresser::Attach does by attaching
    // nothing.
    Core::Log::Loggers::Engine.Error("Unhandled HeadBone: {0}", bone);
    return nullptr;
}

void AnimalMesh::MapBonesAndRenderers() {
    const std::pair<PartRenderer&, const char*> parts[] = {
        {AccessoryRenderers.Chest, "5000Body"}, {AccessoryRenderers.Shoes, "6000Feet"}, {AnimalRenderers.Body, "Body"},
        {AnimalRenderers.Ears, "Ears"},         {AnimalRenderers.Eyes, "Eyes"},         {AnimalRenderers.Feet, "Feet"},
        {AnimalRenderers.Head, "Head"},         {AnimalRenderers.Tail, "Tail"},
    };
    for (const auto& [renderer, name] : parts) {
        // A renderer that is still there is kept. After a merge the field is empty and its node
        // gets a new one, so an animal can be dressed again.
        if (renderer) continue;
        SceneObject* node = GetObject()->FindByName(name);
        if (!node) node = SceneObject::Create(name, GetObject());
        renderer = Utils::Extensions::GetOrAddComponent<SkinnedMeshRenderer>(*node);
    }
    // Two bones serve two fields each: RigPelvis is both Hips and Pelvis, RigRAttach both
    // PowerUpBone and RightHand.
    const std::pair<Ref<Transform>&, const char*> bones[] = {
        {Bones.Root, "Rig"},
        {Bones.Hips, "RigPelvis"},
        {Bones.Head.Root, "RigHead"},
        {Bones.Head.Facewear, "RigFace"},
        {Bones.Head.HatBig, "RigBigHat"},
        {Bones.Head.HatSmall, "RigSmallHat"},
        {Bones.PowerUps.Pelvis, "RigPelvis"},
        {Bones.PowerUps.PowerUpBone, "RigRAttach"},
        {Bones.PowerUps.LeftHand, "RigLAttach"},
        {Bones.PowerUps.RightHand, "RigRAttach"},
    };
    for (const auto& [bone, name] : bones) {
        if (!bone) bone = Utils::Extensions::Find_R(GetTransform(), name);
    }
}

std::vector<SkinnedMeshRenderer*> AnimalMesh::GetAllActiveRenderers() const {
    const BodyParts& parts = AnimalRenderers;
    std::vector<SkinnedMeshRenderer*> renderers{parts.Body,
                                                parts.Ears,
                                                parts.Eyes,
                                                parts.Feet,
                                                parts.Head,
                                                parts.Tail,
                                                Combined,
                                                AttachmentRenderers.Facewear,
                                                AttachmentRenderers.Hat,
                                                AccessoryRenderers.Chest,
                                                AccessoryRenderers.Shoes};
    // Null is tested first, as the second test needs an object. After a merge this leaves Combined
    // and whatever stayed separate.
    std::erase_if(renderers, [](const Renderer* one) { return !one || !one->GetObject()->IsActiveSelf(); });
    return renderers;
}

}  // namespace Vantrell::Game
