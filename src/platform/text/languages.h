// The translations below data/texts, one folder a language (foundation/text/text_files.h). What a language lacks is
// taken from English. While a world lives, this is Current<TextLookup>().
// Where a number decides about the form, a file has a text for each: TERM#one, TERM#few, TERM#other.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "foundation/event.h"
#include "foundation/services/text_lookup.h"
#include "platform/frame/frame_system.h"

namespace Vantrell {

class Languages final : public FrameSystem, public TextLookup {
public:
    static const FrameSystemType<Languages> Type;
    static constexpr std::string_view English = "en";
    static Languages& Get();
    Languages();
    ~Languages() override;

    std::vector<std::string> GetCodes() const;
    static std::string GetOwnName(const std::string& code);      // such as "Deutsch"
    static std::string GetEnglishName(const std::string& code);  // "German"

    const std::string& GetCode() const { return _code; }
    bool IsRightToLeft() const { return _isRightToLeft; }
    // False, and nothing changes, when there is no such language.
    bool SetLanguage(const std::string& code);
    void Reload();  // reads the files again
    Event<> OnChanged;

    std::optional<std::string> Translate(std::string_view term) override;
    std::optional<std::string> Translate(std::string_view term, std::string_view parameter, int value) override;

private:
    class Table;
    void Run(FrameStage) override {}
    std::optional<std::string> Find(std::string_view term, std::optional<int> number);

    std::string _code{English};
    bool _isRightToLeft = false;
    std::map<std::string, std::unique_ptr<Table>, std::less<>> _tables;  // those that were needed so far
    Use<TextLookup> _use{*this};
};

// Whether the current language, or English, has a text for it.
bool IsKnownTerm(std::string_view term);

}  // namespace Vantrell
