/*
 * At creation pairs each child of "FaceEyes" and "FaceMouth" with the rig node that asks for it.
 * Each refresh then gives full scale to the strongest child of each group and hides its siblings
 * by their scale.
 */
#include "avatars/motion/animal_face.h"

#include <algorithm>

#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<AnimalFace> AnimalFace::Type{"AnimalFace"};

void AnimalFace::OnCreate() {
    for (const char* name : {"FaceEyes", "FaceMouth"}) {
        const SceneObject* feature = GetObject()->FindByName(name);
        // A rig without this feature simply gets no group for it.
        if (!feature) continue;
        std::vector<Expression>& expressions = _features.emplace_back();
        for (SceneObject* shown : feature->GetChildren()) {
            expressions.push_back(
                {Utils::Extensions::Find_R(GetTransform(), "Rig" + shown->Name), &shown->GetTransform()});
        }
    }
}

void AnimalFace::Refresh() {
    // The usual expression stands at 0.49, so a wish of 0.5 beats it and one of 0.4 doesn't. Among
    // equals the first child wins.
    const auto strength = [](const Expression& one) { return one.wish ? one.wish->GetLocalPosition().X : 0.49f; };
    for (const std::vector<Expression>& expressions : _features) {
        const auto strongest = std::ranges::max_element(expressions, {}, strength);
        for (const Expression& expression : expressions) {
            const Vector3 scale = &expression == &*strongest ? Vector3(1, 1, 1) : Vector3();
            if (expression.shown->GetLocalScale() != scale) expression.shown->SetLocalScale(scale);
        }
    }
}

}  // namespace Vantrell::Game
