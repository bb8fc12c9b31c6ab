// A label that shows a term in the player's language, and follows each change of term, parameter and language.
//   "look": {"component": "LocalizedText", "_style": "Body", "_term": "TIME/DAY", "_parameters": {"AMOUNT": "3"}}
// An unknown term shows itself; without a term it is a plain Text. In a language that runs from right to left, what
// was aligned left stands right.
#pragma once

#include "foundation/event.h"
#include "platform/text/term_name.h"
#include "platform/text/text.h"

namespace Vantrell {

using TermParameters = std::vector<std::pair<std::string, std::string>>;  // names and values

class LocalizedText final : public Text {
public:
    static const ObjectType<LocalizedText> Type;

    const std::string& GetTerm() const { return _term; }
    bool HasTranslation() const;
    void SetTerm(const TermName& term);  // none empties the label

    // Fills {[NAME]}. A value that is a term is translated. The first whole number in the text picks its plural form.
    void SetParameter(const std::string& name, const std::string& value);
    void SetParameter(const std::string& name, int64_t value) { SetParameter(name, std::to_string(value)); }
    void SetParameters(const TermParameters& parameters);

private:
    void Check(JsonMistakes& mistakes) const;
    void OnCreate() override;
    HorizontalAlignment GetShownAlignment() const override;
    void Refresh();
    std::string Translate() const;

    TermName _term;
    ByName<std::string> _parameters;
    Subscription _language;
};

}  // namespace Vantrell
