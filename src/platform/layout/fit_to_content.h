// Gives its object the size that the object's text, picture or group asks for. It grows around its pivot.
//   {"component": "FitToContent", "_height": "Preferred"}
// Where a group around it sets the size, the group holds.
#pragma once

#include <array>
#include <optional>

#include "platform/layout/layout_element.h"

namespace Vantrell {

enum class FitMode { Own, Minimum, Preferred };
constexpr auto DeclaredNames(FitMode) {
    return std::array{std::pair{FitMode::Own, "Own"}, std::pair{FitMode::Minimum, "Minimum"},
                      std::pair{FitMode::Preferred, "Preferred"}};
}

class FitToContent final : public Component {
public:
    static const ObjectType<FitToContent> Type;

    std::optional<float> GetFittedSize(Axis axis) const;  // nothing where it leaves the size alone
    void Fit(Axis axis) const;

private:
    void OnEnable() override { MarkLayoutChanged(*this); }

    FitMode _width = FitMode::Own;
    FitMode _height = FitMode::Own;
};

}  // namespace Vantrell
