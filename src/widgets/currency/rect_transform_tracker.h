// Where rewards fly to. A counter enters its rectangle under its item's id, such as "101", and that of its picture
// under "101_icon". Of several with one tag the newest holds, which is that of the topmost screen.
#pragma once

#include <string>
#include <string_view>

#include "platform/objects/component.h"

namespace Vantrell::Game {

class RectTransformTracker final : public Component {
public:
    static const ObjectType<RectTransformTracker> Type;

    static void AddRectTransform(const std::string& tag, Transform& rect);
    static void RemoveRectTransform(std::string_view tag, const Transform& rect);

    // Null when there is none.
    static Transform* GetRectTransform(std::string_view key);
    static Transform* GetRectTransform(int productId) { return GetRectTransform(std::to_string(productId)); }
    static bool HasRectTransform(std::string_view key) { return GetRectTransform(key); }
    static bool HasRectTransform(int productId) { return GetRectTransform(productId); }

private:
    void OnCreate() override;
    void OnDestroy() override { RemoveRectTransform(_tag, GetTransform()); }

    std::string _tag;
};

}  // namespace Vantrell::Game
