/*
 * Walks over what is painted and what can be pressed at this moment and collects one line of text
 * for each mistake. Texts are judged by the boxes of their letters, line by line, against the
 * screen, the clips, the pictures above them and the texts painted before them. Buttons are judged
 * by asking which graphics a finger would meet at chosen points. The checks share one list of
 * mistakes, and those for texts and images also share one Sight, so no frame may run between them.
 */
#include "support/screens/layout_check.h"

#include <algorithm>
#include <cmath>
#include <regex>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include "foundation/format.h"
#include "foundation/services/text_lookup.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/image.h"
#include "platform/canvas/mirroring.h"
#include "platform/frame/world.h"
#include "platform/lists/scroller.h"
#include "platform/text/localized_text.h"
#include "platform/touch/text_field.h"
#include "support/screens/sight.h"

namespace Vantrell {

namespace {

constexpr float slack = 1;             // pixels
constexpr float capitalHeight = 0.7f;  // of a text's size

using Mistakes = std::vector<std::string>;

void Report(Mistakes& mistakes, const SceneObject& object, std::string_view what) {
    const std::string line = Format("{0} {1}", object.GetPath(), what);
    if (std::ranges::count(mistakes, line) == 0) mistakes.push_back(line);  // the rows of a list say the same
}

// An edge may stick out by the slack, since positions are fractions and rounding alone must not
// count as a mistake.
bool Encloses(Rect outer, Rect inner) {
    return outer.Grown(slack).Contains(inner.Min) && outer.Grown(slack).Contains(inner.Max());
}

bool IsBackdrop(const SceneObject& object) { return Encloses(GetScreenRect(object.GetTransform()), GetScreenArea()); }

// Needs an object below some canvas, because the mode of the root is read without asking whether
// there is one.
bool IsInTheWorld(const SceneObject& object) {
    const auto followsARunner = [](const Component* one) { return one->GetType().GetName() == "RaceNameplate"; };
    const SceneObject* parent = object.GetParent();
    return Canvas::FindRoot(&object)->GetMode() == CanvasMode::World ||
           (parent && std::ranges::any_of(parent->GetAllComponents(), followsARunner));
}

// Things in the world pass by, and things in lists and text fields slide.
bool MayBeOutOfSight(const SceneObject& object) {
    // The search begins at the parent, so a list or a text field isn't excused by its own
    // component and must itself be in sight.
    const SceneObject* parent = object.GetParent();
    return IsInTheWorld(object) ||
           (parent && (parent->GetComponentInParent<Scroller>() || parent->GetComponentInParent<TextField>()));
}

// Reports one reason at most: what leaves the screen isn't also called cut off, though the clipped
// area is never larger than the screen.
void CheckInSight(const SceneObject& object, Rect area, Mistakes& mistakes) {
    if (MayBeOutOfSight(object)) return;
    if (!Encloses(GetScreenArea(), area)) {
        Report(mistakes, object, "leaves the screen");
    } else if (!Encloses(CutByClips(GetScreenArea(), object), area)) {
        Report(mistakes, object, "is cut off by a clip");
    }
}

// Texts

// Of each line, from its baseline to the top of its capitals.
std::vector<Rect> GetLetterAreas(Text& text) {
    std::vector<Rect> areas;
    for (const PlacedText::Line& line : text.GetPlaced().Lines) {
        // The box starts at the baseline and goes up: a line of size 40 gets a box 28 high. What
        // hangs below the baseline doesn't count, so closely set lines don't seem to overlap.
        const Rect letters{{line.Area.Min.X, line.Baseline}, {line.Area.Size.X, line.Size * capitalHeight}};
        if (!IsEmpty(letters)) areas.push_back(GetScreenRect(text.GetTransform(), TurnBack(text, letters)));
    }
    return areas;
}

// Decides in order: what a player typed into a field may overflow; a text that runs over its box
// may not, whoever set it; one that gets cut may, unless it still shows the plain translation of
// its term, which should have been made to fit.
bool MayOverflow(const Text& text) {
    const TextField* field = text.GetObject()->GetComponentInParent<TextField>();
    if (field && field->GetText() == text.GetText()) return true;
    if (text.GetOverflow() == TextOverflow::RunOver) return false;
    const auto* localized = dynamic_cast<const LocalizedText*>(&text);
    return !localized || Current<TextLookup>().Translate(localized->GetTerm()) != text.GetText();
}

// Whether a line ends between two letters of a word. One that is longer than any of ours is a player's.
bool SplitsWord(Text& text) {
    constexpr size_t longestWord = 30;
    const std::string plain = text.GetPlainText();
    const auto& carets = text.GetPlaced().Carets;
    size_t letters = 0;  // of the word so far
    bool isSplit = false;
    // Two positions run side by side: "at" counts bytes and is moved on by the macro, "index"
    // counts characters and finds the caret. Mixing them up would go wrong at the first letter
    // that takes more than one byte.
    for (size_t at = 0, index = 0; at < plain.size(); ++index) {
        UChar32 character = 0;
        U8_NEXT_OR_FFFD(plain.data(), at, plain.size(), character);
        if (!u_isalpha(character)) {
            if (isSplit && letters <= longestWord) return true;
            letters = 0;
            isSplit = false;
            continue;
        }
        // With "Tournament" broken after "Tourna", the caret at index 6 is on another line than
        // the one at 5, and six letters came before it, so the word is split. A break after a
        // space or a hyphen finds a count of 0 and is fine.
        const bool beginsLine = index > 0 && index < carets.size() && carets[index].Line != carets[index - 1].Line;
        isSplit |= beginsLine && letters > 0;
        ++letters;
    }
    // The last word has no character after it that would end it in the loop, so it is judged here.
    return isSplit && letters <= longestWord;
}

void CheckWords(const Text& text, Mistakes& mistakes) {
    // Finds terms such as SHOP/BUY_NOW and parameters such as {[count]}. The part before the slash
    // needs three characters, so a text like HP/MP passes.
    static const std::regex raw(R"(\b[A-Z][A-Z0-9_]{2,}/[A-Z0-9_/]{2,}|\{\[\w*\]\})");
    const std::string plain = text.GetPlainText();
    if (std::smatch found; std::regex_search(plain, found, raw)) {
        Report(mistakes, *text.GetObject(), Format("shows the raw {0}", found.str()));
    }
}

// A picture in front of the letters, unless these can slide out from under it. What lies on a sheet of its own or
// behind a backdrop is meant to be covered, and a button's own parts may shine over its words.
const SceneObject* FindPictureOver(const Sight& sight, const Text& text, Vector2 place) {
    const SceneObject& object = *text.GetObject();
    const SceneObject* picture = nullptr;
    if (MayBeOutOfSight(object)) return nullptr;
    for (const Graphic* cover : sight.FindCovers(text, place)) {
        const SceneObject* other = cover->GetObject();
        // A single cover of this kind settles it, even when an ordinary picture was found below
        // it: the text is then hidden on purpose.
        if (FindSheet(other) != FindSheet(&object) || IsBackdrop(*other)) return nullptr;
        const SceneObject* button = FindButton(other);
        const bool isOfOneButton = button && button == FindButton(&object);
        // Covers come from bottom to top, so the last one that fits, the topmost, is named.
        // Pictures that take no touches count as mere decoration.
        if (dynamic_cast<const Image*>(cover) && cover->TakesTouches() && !isOfOneButton) picture = other;
    }
    return picture;
}

void CheckTexts(const Sight& sight, Mistakes& mistakes) {
    // The letter boxes of the lines handled so far. Graphics come from bottom to top, so whatever
    // is in here was painted before the current text, or belongs to it.
    std::vector<std::pair<const Text*, Rect>> lower;
    for (Graphic* graphic : sight.GetPainted()) {
        Text* text = dynamic_cast<Text*>(graphic);
        if (!text || text->GetText().empty()) continue;
        const SceneObject& object = *text->GetObject();
        CheckWords(*text, mistakes);
        if (text->GetPlaced().Overflows && !MayOverflow(*text)) {
            const Vector2 size = text->GetTransform().GetSize();
            Report(
                mistakes, object,
                Format("is too small for \"{0}\": it is {1} by {2}; unbroken the text is {3} wide, as it is {4} high",
                       text->GetPlainText(), int(size.X), int(size.Y), int(std::ceil(text->GetPreferredWidth())),
                       int(std::ceil(text->GetPreferredHeight()))));
        }
        if (SplitsWord(*text)) {
            Report(mistakes, object, Format("is too narrow for a word of \"{0}\"", text->GetPlainText()));
        }
        // Words, size and line breaks are checked for texts in the world too; where they are at
        // the moment is not.
        if (IsInTheWorld(object)) continue;

        for (const Rect whole : GetLetterAreas(*text)) {
            CheckInSight(object, whole, mistakes);
            const Rect area = CutByClips(whole, object);
            const SceneObject* picture = IsEmpty(area) ? nullptr : FindPictureOver(sight, *text, area.Center());
            if (picture) Report(mistakes, object, "lies under " + picture->GetPath());
            for (const auto& [other, otherArea] : lower) {
                const Rect both = Overlap(area, otherArea);
                // Lines of one text are in the list as well and may touch each other. The overlap
                // is trimmed by the slack, so boxes that barely meet aren't reported.
                if (other == text || IsEmpty(both.Grown(-slack))) continue;
                // Covers leave out texts, so both lists are equal when no other graphic lies
                // between the two at this point. With a panel between them, the lower text has the
                // panel among its covers and the upper one hasn't, and the overlap can't be seen.
                const bool isSomethingBetween =
                    sight.FindCovers(*other, both.Center()) != sight.FindCovers(*text, both.Center());
                if (!isSomethingBetween) Report(mistakes, object, "overlaps " + other->GetObject()->GetPath());
            }
            lower.emplace_back(text, area);
        }
    }
}

// Buttons

std::vector<const SceneObject*> FindButtons() {
    std::vector<const SceneObject*> buttons;
    for (const Graphic* graphic : GetGraphicsInOrder()) {
        const SceneObject* button = graphic->TakesTouches() ? FindButton(graphic->GetObject()) : nullptr;
        // A button without a root canvas must be dropped here, since CheckInSight would ask for
        // the mode of that canvas.
        if (!button || !Canvas::FindRoot(button) || !IsShown(*button) || IsBackdrop(*button)) continue;
        // A button may consist of several graphics that take touches, yet it is listed once.
        if (std::ranges::count(buttons, button) == 0) buttons.push_back(button);
    }
    return buttons;
}

// What gets a touch that is meant for the button, unless it is there to keep the player out.
const SceneObject* FindObstacle(const SceneObject& button, Vector2 place) {
    const SceneObject* obstacle = nullptr;
    for (const Graphic* hit : FindGraphicsAt(place)) {
        const SceneObject* object = hit->GetObject();
        // Hits come from the top down. Once a part of the button itself turns up, whatever was met
        // before lies over it; if that was nothing, the result is null.
        if (object->IsInside(&button)) return obstacle;
        if (IsBackdrop(*object) || FindSheet(object) != FindSheet(&button)) return nullptr;
        const SceneObject* other = FindButton(object);
        // The topmost obstacle is kept. It is named by its button if it has one, except when that
        // button also contains ours, as the name would then say nothing about what is in the way.
        if (!obstacle) obstacle = other && !button.IsInside(other) ? other : object;
    }
    return nullptr;
}

// A large part of the screen that takes the touches which nothing in it takes, as the race's jump does.
bool IsZone(const SceneObject& button) {
    const Vector2 share = GetScreenRect(button.GetTransform()).Size / Current<World>().Screen.GetSize();
    // On a screen of 320 by 180, an area of 160 by 120 has shares of 0.5 and 0.67 and is a zone;
    // at 160 by 100 the height falls to 0.56 and it is not.
    return button.GetComponent<TouchArea>() && share.X > 0.4f && share.Y > 0.6f;
}

void CheckButtons(Mistakes& mistakes) {
    const auto buttons = FindButtons();
    const auto areaOf = [](const SceneObject* one) { return CutByClips(GetScreenRect(one->GetTransform()), *one); };
    for (const SceneObject* button : buttons) {
        CheckInSight(*button, GetScreenRect(button->GetTransform()), mistakes);
        if (IsZone(*button)) continue;
        // Its own middle, and the middle of what it shares with each other button.
        for (const SceneObject* other : buttons) {
            // The list contains the button itself, and its overlap with itself is its own area.
            // The shared middles find partial covers: if one button spans 0 to 100 and another 90
            // to 130, the middle at 50 is free, but 95 shows that they collide.
            const Rect both = Overlap(areaOf(button), areaOf(other));
            if (IsEmpty(both.Grown(-slack)) || (other == button && MayBeOutOfSight(*button))) continue;
            if (const SceneObject* obstacle = FindObstacle(*button, both.Center())) {
                Report(mistakes, *button, "lies under " + obstacle->GetPath());
            }
        }
    }
}

void CheckImages(const Sight& sight, Mistakes& mistakes) {
    for (const Graphic* graphic : sight.GetPainted()) {
        const auto* image = dynamic_cast<const Image*>(graphic);
        if (image && !image->GetSprite()) Report(mistakes, *image->GetObject(), "has no sprite");
    }
}

}  // namespace

std::vector<std::string> FindLayoutMistakes() {
    const Sight sight;
    Mistakes mistakes;
    CheckTexts(sight, mistakes);
    CheckButtons(mistakes);
    CheckImages(sight, mistakes);
    return mistakes;
}

}  // namespace Vantrell
