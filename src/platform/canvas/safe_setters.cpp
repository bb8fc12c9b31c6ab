/*
 * Sets a label's text, by way of the text field it belongs to if there is one.
 */
#include "platform/canvas/safe_setters.h"

#include "platform/touch/text_field.h"

namespace Vantrell::Utils::Extensions {

void SetTextSafe(const Ref<Text>& target, std::string_view text) {
    if (!target) return;
    auto* field = target->GetObject()->GetComponentInParent<TextField>(Inactive::Include);
    // A field above the target may have another label; then the target is an ordinary text and is
    // set directly.
    if (field && field->GetLabel() == target) {
        field->SetTextWithoutNotify(text);
    } else {
        target->SetText(std::string(text));
    }
}

}  // namespace Vantrell::Utils::Extensions
