#include "foundation/text/local_numbers.h"

#include <gtest/gtest.h>

#include "foundation/services/text_lookup.h"

namespace Vantrell {
namespace {

class GermanNumbers final : public TextLookup {
public:
    std::optional<std::string> Translate(std::string_view term) override {
        if (term == "NUMBERS/THOUSANDS_MARK") return ".";
        if (term == "NUMBERS/DECIMAL_MARK") return ",";
        if (term == "NUMBERS/PERCENT") return "{[VALUE]} %";
        return term == "NUMBERS/DATE" ? std::optional("d.M.yyyy") : std::nullopt;
    }
    std::optional<std::string> Translate(std::string_view term, std::string_view, int) override {
        return Translate(term);
    }
};

TEST(LocalNumbers, LookAsTheLanguageWritesThem) {
    const struct {
        const char *plain, *english, *german;
    } cases[] = {
        {"0", "0", "0"},
        {"3000", "3000", "3000"},
        {"+125000", "+125,000", "+125.000"},
        {"-1234567.50", "-1,234,567.50", "-1.234.567,50"},
        {"14.2", "14.2", "14,2"},
        {"5/3", "5/3", "5/3"},
        {"1.2.3", "1.2.3", "1.2.3"},
        {"12345.", "12345.", "12345."},
        {"+", "+", "+"},
        {"", "", ""},
    };
    GermanNumbers texts;
    for (const auto& [plain, english, german] : cases) {
        EXPECT_EQ(LocalNumber(std::string_view(plain)), english);
        const Use<TextLookup> current(texts);
        EXPECT_EQ(LocalNumber(std::string_view(plain)), german);
        EXPECT_EQ(LocalNumber(std::string_view(german)), german);
    }
    const DateTime march(2021, 3, 5);
    EXPECT_EQ(LocalPercent("87.5") + " " + LocalMoment(march, MomentForm::Date), "87.5% 5/3/2021");
    const Use<TextLookup> german(texts);
    EXPECT_EQ(LocalPercent("87.5") + " " + LocalMoment(march, MomentForm::Date), "87,5 % 5.3.2021");
}

}  // namespace
}  // namespace Vantrell
