/*
 * Small components that set or watch a label. DotAppender works from frame to frame, while the
 * others act once each time they are enabled. DotAppender keeps the words apart from what it last
 * wrote, and so can tell new words from its own dots.
 */
#include "widgets/labels/label_companions.h"

#include <algorithm>

#include "foundation/format.h"
#include "foundation/services/device.h"
#include "platform/device/application.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<DotAppender> DotAppender::Type{
    "DotAppender",
    Field<&DotAppender::_allowZero>(),
    Field<&DotAppender::_character>(),
    Field<&DotAppender::_interval>(),
    Field<&DotAppender::_count>(),
    Operation<&DotAppender::NotifyTextChanged>(),
};

const ObjectType<VersionText> VersionText::Type{"VersionText"};

const ObjectType<OnLocalizeTermMatch> OnLocalizeTermMatch::Type{
    "OnLocalizeTermMatch",
    Field<&OnLocalizeTermMatch::OnMatch>(),
    Field<&OnLocalizeTermMatch::OnNotMatch>(),
    Field<&OnLocalizeTermMatch::_localizer>(),
    Field<&OnLocalizeTermMatch::_termToMatch>(),
};

const ObjectType<SetLocalizationTermBasedOnPlatform> SetLocalizationTermBasedOnPlatform::Type{
    "SetLocalizationTermBasedOnPlatform",
    Field<&SetLocalizationTermBasedOnPlatform::AndroidTerm>(),
    Field<&SetLocalizationTermBasedOnPlatform::IOSTerm>(),
    Field<&SetLocalizationTermBasedOnPlatform::EditorTerm>(),
};

void DotAppender::OnCreate() {
    _text = GetComponent<Text>();
    if (!_text) return Destroy();
    // The clear dots are made with a colour tag, which would show as plain characters without rich
    // text.
    _text->SetRich(true);
}

void DotAppender::OnStart() {
    _activeCount = _allowZero ? 0 : 1;
    Render();
}

void DotAppender::OnFrame() {
    if ((_activeTime += FrameTime::Now().Step) < _interval) return;
    // The rest is carried over, so that the rhythm does not drift: 0.52 seconds at an interval of
    // 0.5 leave 0.02. A long frame still adds just one dot.
    _activeTime -= _interval;
    // With a count of 3 this runs 1, 2, 3, 1, or with zero allowed 0, 1, 2, 3, 0.
    if (++_activeCount > _count) _activeCount = _allowZero ? 0 : 1;
    Render();
}

void DotAppender::NotifyTextChanged() {
    // Text that differs from the last rendering was set by someone else and becomes the new words.
    // Without this test the dots would be taken for words, and more added to them.
    if (_text && _text->GetText() != _rendered) _defaultText = _text->GetText();
}

void DotAppender::Render() {
    NotifyTextChanged();  // a new language changes the words without anybody telling
    _rendered = _defaultText;
    for (int dot = 0; dot < _count; ++dot) {
        // With 2 of 3 active, two dots are visible and the third has an alpha of 0 but still takes
        // up its width.
        _rendered += dot < _activeCount ? _character : Format("<color=#FFF0>{0}</color>", _character);
    }
    if (_text) _text->SetText(_rendered);
}

std::string VersionText::GetVersionText() { return Current<Device>().AppVersion(); }

void VersionText::OnEnable() {
    if (auto* label = GetComponent<Text>()) label->SetText(GetVersionText());
}

void OnLocalizeTermMatch::OnEnable() {
    // Without a label to ask, neither event is raised.
    if (!_localizer) return;
    const std::string& term = _localizer->GetTerm();
    // A label with no term counts as no match, even if the list holds an empty entry.
    const bool matches = !term.empty() && std::count(_termToMatch.begin(), _termToMatch.end(), term) > 0;
    (matches ? OnMatch : OnNotMatch).Raise();
}

void SetLocalizationTermBasedOnPlatform::OnEnable() {
    auto* label = GetComponent<LocalizedText>();
    const std::string_view platform = Current<Application>().PlatformName();
    // Any name but these two exact ones gets the EditorTerm.
    if (label) label->SetTerm(platform == "Android" ? AndroidTerm : platform == "iOS" ? IOSTerm : EditorTerm);
}

}  // namespace Vantrell::Game
