#include "client/ui/elements/SmoothTranslateSortObj.h"

#include "tests/ui/elements/ElementPanel.h"

namespace {

class CardRow : public ElementPanel {
protected:
    CardRow() {
        Row = RectTransform::Of(&Place<SmoothTranslateSortObj>("row")->GetTransform());
        for (RectTransform*& card : Cards)
            card = &AddRect("card", {0, 30}, {100, 100}, Row);
        SceneObject::Create("no card")->SetParent(&Row->GetSceneObject());
        Row->Child(3)->GetSceneObject().SetSiblingIndex(1);
    }
    std::string Places() const {
        std::string text;
        for (const RectTransform* card : Cards)
            text += ToText(card->LocalPosition().x) + "," + ToText(card->LocalPosition().y) + " ";
        return text;
    }

    RectTransform *Row, *Cards[3];
};

}  // namespace

TEST_F(CardRow, ClosesItsGaps) {
    Run("row:SmoothTranslateSort(true)");
    EXPECT_EQ(Places(), "-640,0 -492,0 -344,0 ");
    Cards[1]->GetSceneObject().SetActive(false);
    Run("row:SmoothTranslateSort(false)");
    EXPECT_EQ(Places(), "-640,0 -492,0 -344,0 ");
    EXPECT_EQ(Cards[0]->GetSceneObject().Components().size(), 1u) << "one that is in place needs no movement";
    Wait(0.2);
    EXPECT_EQ(Places(), "-640,0 -492,0 -492,0 ");
}

// The last sorting counts, however soon it comes after the one before.
TEST_F(CardRow, IsSortedAgainWhileItMoves) {
    Run("row:SmoothTranslateSort(true)");
    for (const char* const immediate : {"false", "true"}) {
        for (const double wait : {0.0, 0.05}) {
            Cards[1]->GetSceneObject().SetActive(false);
            Run("row:SmoothTranslateSort(false)");
            Wait(wait);
            Cards[1]->GetSceneObject().SetActive(true);
            Run("row:SmoothTranslateSort(" + std::string(immediate) + ")");
            Wait(0.3);
            EXPECT_EQ(Places(), "-640,0 -492,0 -344,0 ") << immediate << ' ' << wait;
        }
    }
}
