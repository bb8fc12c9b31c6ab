// Files that the model reads name sprites, templates and other assets in plain texts, since the model knows no screen.
// data/named_assets.json tells the check where they do, and which of those names lead to nothing yet:
//   "places": [{"file": "Config/Settings/QuestIcons.json", "fields": "Types.*.Sprite", "kind": "Sprite"}],
//   "stillMissing": ["Icons/Quests/Play"]
// The kind is "Template" or the class of an asset. The second list only shrinks: whoever makes the asset takes its name
// off, or the check fails.
#pragma once

namespace Vantrell {

void CheckNamedAssets();  // reports to the check of all files

}  // namespace Vantrell
