/*
 * Checks that plain numbers, percentages and dates take the form of the current language. Without
 * texts the English form applies; once KnownTexts supplies marks and patterns, the same calls give
 * the German one.
 */
#include "foundation/text/local_numbers.h"

#include <gtest/gtest.h>

#include "support/known_texts.h"

namespace Vantrell {
namespace {

TEST(LocalNumbers, LookAsTheLanguageWritesThem) {
    // Four digits stay ungrouped, six are grouped. What isn't a plain number, such as a fraction,
    // two points or a trailing point, comes back unchanged.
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
    const DateTime march(2021, 3, 5);
    for (const auto& [plain, english, german] : cases) EXPECT_EQ(LocalNumber(std::string_view(plain)), english);
    EXPECT_EQ(LocalPercent("87.5") + " " + LocalMoment(march, MomentForm::Date), "87.5% 5/3/2021");

    const KnownTexts texts({{"NUMBERS/THOUSANDS_MARK", "."},
                            {"NUMBERS/DECIMAL_MARK", ","},
                            {"NUMBERS/PERCENT", "{[VALUE]} %"},
                            {"NUMBERS/DATE", "d.M.yyyy"}});
    for (const auto& [plain, english, german] : cases) {
        EXPECT_EQ(LocalNumber(std::string_view(plain)), german);
        // Text that already has its local form must survive a second pass, or "14,2" would change
        // whenever it is formatted twice.
        EXPECT_EQ(LocalNumber(std::string_view(german)), german) << "once more";
    }
    EXPECT_EQ(LocalPercent("87.5") + " " + LocalMoment(march, MomentForm::Date), "87,5 % 5.3.2021");
}

}  // namespace
}  // namespace Vantrell
