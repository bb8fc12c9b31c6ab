/*
 * Checks that a parent component can refresh the sub-elements on its own object and below it, and
 * that they can read typed contexts from it. RefreshChildComponents finds each QuestLine and hands
 * it the card; Refresh then pulls a number and a text out of the card's two context providers. The
 * text is appended, so a second refresh of the same line would show up as a repetition.
 */
#include "platform/objects/sub_element.h"

#include <gtest/gtest.h>

#include "foundation/format.h"
#include "platform/objects/object_fields.h"
#include "support/screens/test_stage.h"

namespace Vantrell::Utils {

namespace {

class QuestCard final : public Component, public IContextProvider<int>, public IContextProvider<std::string> {
public:
    static const ObjectType<QuestCard> Type;

private:
    void GetContext(int& context) const override { context = 7; }
    void GetContext(std::string& context) const override { context = "seven"; }
};
const ObjectType<QuestCard> QuestCard::Type{"QuestCard"};

class QuestLine final : public Component, public ISubElement<QuestCard> {
public:
    static const ObjectType<QuestLine> Type;
    void Refresh(QuestCard& card) override {
        // Both bases supply a Context(), so calling it on the card directly would be ambiguous.
        // Each reference picks one base.
        const IContextProvider<int>& number = card;
        const IContextProvider<std::string>& name = card;
        Text += name.Context() + " " + ToText(number.Context());
    }
    std::string Text;
};
const ObjectType<QuestLine> QuestLine::Type{"QuestLine"};

TEST(SubElement, ReadsTheContextsOfTheParentThatRefreshesIt) {
    TestStage stage;
    QuestCard& card = *SceneObject::Create("Card")->AddComponent<QuestCard>();
    const QuestLine& shown = *card.GetObject()->AddComponent<QuestLine>();
    SceneObject* below = SceneObject::Create("Below", card.GetObject());
    const QuestLine& hidden = *below->AddComponent<QuestLine>();
    below->SetActive(false);

    ISubElement<QuestCard>::RefreshChildComponents(card, Inactive::Skip);
    EXPECT_EQ(shown.Text, "seven 7");
    EXPECT_EQ(hidden.Text, "");
    // Without a second argument inactive objects are refreshed too, so the hidden line gets its
    // text now.
    ISubElement<QuestCard>::RefreshChildComponents(card);
    EXPECT_EQ(hidden.Text, "seven 7");
}

}  // namespace

}  // namespace Vantrell::Utils
