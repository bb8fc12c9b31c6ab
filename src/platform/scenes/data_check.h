// Finds the mistakes in the files below data/ before a player does. It reads them as the game would, and besides looks
// up each CheckedName and runs the rules that classes name as CheckedBy (objects/object_fields.h).
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Vantrell {

class JsonError;

// One line for each mistake. Needs a world that has read nothing yet, and the rooms of all classes that the files name:
//   scenes/greeting.json: Host/Flag: Greeter._seconds: a number was expected
std::vector<std::string> FindDataMistakes();

// The rest is for those who read the files.

bool IsCheckingData();

// To the check while it runs, and to the log otherwise. The place within the file may be empty.
void ReportDataMistake(std::string_view path, std::string_view place, std::string_view problem);
void ReportDataMistake(std::string_view path, const JsonError& errorThatNamesIt);

// Whether the check found a mistake in an included file. The one that includes it then counts as having one too.
bool PassOnMistakes(const std::string& included, const std::string& including);

}  // namespace Vantrell
