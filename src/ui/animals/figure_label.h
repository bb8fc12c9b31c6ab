// Writes a figure of an animal or a powerup for the player to read. Those of a powerup go without decimals that say
// nothing: 5s, not 5.00s. What animals are compared by keeps them, so that all have as many.
#pragma once

#include <string>

#include "model/display/upgrade_attribute_texts.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

inline std::string WithoutIdleDecimals(std::string figure) {
    const bool isDecimal =
        figure.find('.') != std::string::npos && figure.find_first_not_of("0123456789.-") == std::string::npos;
    if (!isDecimal) return figure;
    figure.erase(figure.find_last_not_of('0') + 1);
    if (figure.ends_with('.')) figure.pop_back();
    return figure;
}

inline Utils::UpgradeAttributeUtils::LocalizationData WithoutIdleDecimals(
    Utils::UpgradeAttributeUtils::LocalizationData figure) {
    for (auto& [name, value] : figure.Parameters) value = WithoutIdleDecimals(std::move(value));
    return figure;
}

inline void ShowFigure(LocalizedText& label, Utils::UpgradeAttributeUtils::LocalizationData figure) {
    label.SetParameters(std::move(figure.Parameters));
    label.SetTerm(figure.Term);
}

}  // namespace Vantrell::Game
