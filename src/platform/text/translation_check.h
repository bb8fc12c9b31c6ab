// Compares the translations below data/texts with the English texts. Each language has the same terms, and fills the
// same parameters into them. Only a plural form may leave some out: "Run a race" needs no number.
#pragma once

namespace Vantrell {

void CheckTranslations();  // for FindDataMistakes

}  // namespace Vantrell
