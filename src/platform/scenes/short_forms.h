// Short ways to write what scene files say most often. Each stands for a long form, which is all that the reader knows.
//
// A template names its parameters, and for each the place inside it that gets the value:
//   "parameters": {"caption": "#label:LocalizedText._term",   a field of a component of the object with that id
//                  "onPress": "QelmButton.OnPointerUpCallback",   likewise, of the template's own object
//                  "content": "#area.children",               something that an object may have
//                  "heading": "#card.heading"}                a parameter of a template that it includes
// A template that is built on another one has that one's parameters too.
//
// A call may be one text, alone or in a list of calls: "#screen.Race", "#flag.SetActive(true)".
#pragma once

#include <string>
#include <string_view>

#include "foundation/json/document.h"

namespace Vantrell {

class SceneObject;

// Notes the parameters of the template that was just made of this file. Throws when one of them leads nowhere.
void DeclareParameters(const std::string& path, const Json::Node& file, SceneObject& made);

// What a use of that template would have to say instead of the parameter. Throws when there is no such parameter.
Json::Node SpellOutParameter(std::string_view templateName, std::string_view parameter, const Json::Node& value);

// Replaces the short calls in a value, however deep they lie.
void SpellOutCalls(Json::Node& value);

}  // namespace Vantrell
