/*
 * Checks that a parent refreshes its sub-elements by passing itself to each, and that each reads
 * the contexts it needs through the parent's typed interfaces.
 */
#include "platform/toolbox/sub_element.h"

#include <gmock/gmock.h>
#include <string>
#include <vector>

namespace Vantrell::Utils {

namespace {

using testing::ElementsAre;

// A card that provides two contexts, and a scene that knows nothing but the card's labels.
struct Card : IContextProvider<int>, IContextProvider<std::string> {
    template <class Component>
    std::vector<Component*> GetComponentsInChildren(bool includeInactive) {
        // Gives the labels only to a caller that asks for inactive ones too, so the test fails if
        // the refresh asks for active ones alone.
        return includeInactive ? labels : std::vector<Component*>();
    }
    std::vector<ISubElement<Card>*> labels;
    int number = 7;
    std::string name = "seven";

private:
    void GetContext(int& context) const override { context = number; }
    void GetContext(std::string& context) const override { context = name; }
};

struct Label : ISubElement<Card> {
    void Refresh(Card& card) override {
        // Both bases of Card offer Context(), so a call on the card itself would be ambiguous.
        // Each reference picks one.
        const IContextProvider<int>& number = card;
        const IContextProvider<std::string>& name = card;
        text = name.Context() + " " + std::to_string(number.Context());
    }
    std::string text;
};

TEST(SubElement, ReadsTheContextsOfTheParentThatRefreshesIt) {
    Label first, second;
    Card card;
    card.labels = {&first, &second};
    ISubElement<Card>::RefreshChildComponents(card);
    EXPECT_EQ(first.text, "seven 7");
    EXPECT_EQ(second.text, "seven 7");
}

}  // namespace

}  // namespace Vantrell::Utils
