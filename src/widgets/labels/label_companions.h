// Components beside a label that choose its words, add to them, or act on them.
#pragma once

#include <string>
#include <vector>

#include "platform/objects/authored_event.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

// Dots that come one by one after the words, while the player waits. The missing ones are there but clear, so that the
// words stand still.
class DotAppender final : public Component {
public:
    static const ObjectType<DotAppender> Type;
    void NotifyTextChanged();  // the label has other words now

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void Render();

    bool _allowZero = false;
    std::string _character = ".";
    float _interval = 0.5f;
    int _count = 3;

    Ref<Text> _text;
    std::string _defaultText, _rendered;
    float _activeTime = 0;
    int _activeCount = 0;
};

class VersionText final : public Component {
public:
    static const ObjectType<VersionText> Type;
    static std::string GetVersionText();

private:
    void OnEnable() override;
};

// Tells, each time it is enabled, whether a label shows one of these terms.
class OnLocalizeTermMatch final : public Component {
public:
    static const ObjectType<OnLocalizeTermMatch> Type;
    AuthoredEvent<> OnMatch, OnNotMatch;

private:
    void OnEnable() override;

    Ref<LocalizedText> _localizer;
    std::vector<TermName> _termToMatch;
};

class SetLocalizationTermBasedOnPlatform final : public Component {
public:
    static const ObjectType<SetLocalizationTermBasedOnPlatform> Type;
    TermName AndroidTerm, IOSTerm;
    TermName EditorTerm;  // on a desktop

private:
    void OnEnable() override;
};

}  // namespace Vantrell::Game
