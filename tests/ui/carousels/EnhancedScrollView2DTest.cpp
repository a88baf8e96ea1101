#include "client/ui/carousels/EnhancedScrollView2D.h"

#include "client/ui/boxes/UI_Loading_Update.h"
#include "client/ui/lists/ReScrollRect.h"
#include "engine/base/Random.h"
#include "engine/controls/Scrollbar.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/object/FieldJson.h"
#include "tests/Fuzz.h"
#include "tests/ui/panels/ScriptPanel.h"

using testing::HasSubstr;

namespace {

// A row of cards that get larger from left to right. A step moves each card to the place of its neighbour. A move by one step takes
// 0.3 s, and ends in the seventh frame.
class EndlessRow : public ScriptPanel {
protected:
    EndlessRow() { Build(7); }

    void Build(int cards) {
        RectTransform& view = Add<Image>("view", {}, {700, 100})->GetRectTransform();
        auto* const scroll = view.GetSceneObject().AddComponent<ReScrollRect>();
        RectTransform& row = AddRect("row", {}, {700, 100}, &view);
        for (int i = 0; i < cards; ++i)
            AddCard(i, row);
        row.GetSceneObject().SetActive(false);
        Row = row.GetSceneObject().AddComponent<EnhancedScrollView2D>();
        Give(R"({"scrollRect": )" + ToText(scroll->Id()) + "}");
        row.GetSceneObject().SetActive(true);
        Set("row", Row.Get());
        Run("row.onInitializeItemLua = hear row.onItemSelectedLua = hear");
    }
    void AddCard(int number, RectTransform& row) {
        RectTransform& card = AddRect("c" + ToText(number), {100.0f * static_cast<float>(number), 0}, {50, 50}, &row);
        const float scale = 1 + 0.1f * static_cast<float>(number);
        card.SetLocalScale({scale, scale, 1});
    }
    void Give(const std::string& fields) { FieldJson::Read(Json::Parse(fields), Class<EnhancedScrollView2D>::Info(), Row.Get()); }

    // Returns the cards in the order of the children, each as "name@x", hidden ones in brackets.
    std::string Cards() const {
        std::string text;
        const Transform& row = Row->GetTransform();
        for (int i = 0; i < row.ChildCount(); ++i) {
            const Transform& card = *row.Child(i);
            const bool isHidden = !card.GetSceneObject().IsActive();
            const std::string name = card.Name() + "@" + ToText(RectTransform::Of(&card)->AnchoredPosition().x);
            text += (i ? " " : "") + (isHidden ? "(" + name + ")" : name);
        }
        return text;
    }
    Ref<EnhancedScrollView2D> Row;
    static constexpr int Step = 7;
};

}  // namespace

TEST_F(EndlessRow, TurnsByOneCardInBothDirections) {
    Run("row:InitItems(10)");
    EXPECT_EQ(Heard(), "c1 4, c2 3, c3 2, c4 1, c5 0, c5 0 true");
    EXPECT_EQ(Cards(), "(c0@0) c1@100 c2@200 c3@300 c4@400 c5@500 (c6@600)");

    Run("row:OnButtonClicked(1) row:OnButtonClicked(1) row:OnItemClicked('c3') row:OnButtonClicked(3)");
    EXPECT_EQ(Heard(), "c0 5, c5 0 false") << "the others are dropped";
    EXPECT_EQ(Run("return row:GetMoveFlag()"), "True");
    Loop.Run(Step - 1);
    EXPECT_EQ(Cards(), "c0@100 c1@200 c2@300 c3@400 c4@500 c5@600 (c6@0)") << "the last one has gone round";
    Loop.Run();
    EXPECT_EQ(Run("return row:GetMoveFlag()"), "False");
    EXPECT_EQ(Cards(), "(c6@0) c0@100 c1@200 c2@300 c3@400 c4@500 (c5@600)");
    EXPECT_EQ(Heard(), "c4 1 true");
    EXPECT_NEAR(Row->GetTransform().Child(5)->LocalScale().x, 1.5f, 1e-6f) << "the size goes with the place";
    EXPECT_EQ(Row->GetTransform().Child(5)->LocalScale().z, 1);

    Run("row:SetSelf({name = 'deck'}) row:OnButtonClicked(2)");
    EXPECT_EQ(Heard(), "deck c5 0, deck c4 1 false");
    Loop.Run(Step);
    EXPECT_EQ(Heard(), "deck c5 0 true");
    Run("row:OnButtonClicked(2)");
    EXPECT_EQ(Heard(), "deck c6 9, deck c5 0 false") << "the data are a ring, too";
    Loop.Run(Step);
    EXPECT_EQ(Cards(), "(c1@0) c2@100 c3@200 c4@300 c5@400 c6@500 (c0@600)");
}

TEST_F(EndlessRow, BringsATappedCardToTheSelectedPlace) {
    Run("row.selectIndex = 1 row:InitItems(12)");
    Heard();
    Run("row:OnItemClicked('c4') row:OnItemClicked('nobody')");
    EXPECT_EQ(Heard(), "") << "it is there";
    Run("row:OnItemClicked('c2')");
    Loop.Run(4);
    EXPECT_EQ(Heard(), "c0 5, c4 1 false, c6 6, c3 2 false") << "steps of 0.15 s";
    Run("row:OnItemClicked('c1')");
    Loop.Run(4);
    EXPECT_EQ(Heard(), "c2 3 true");
    Run("row:OnItemClicked('c3')");
    Loop.Run(Step);
    EXPECT_EQ(Heard(), "c4 1, c2 3 false, c3 2 true");

    // With shouldFilter, the row only moves forwards. A move that it refuses has no effect on later ones.
    Run("row.shouldFilter = true row:OnItemClicked('c4') row:OnButtonClicked(2)");
    EXPECT_EQ(Heard(), "");
    Run("row:OnButtonClicked(1)");
    Loop.Run(3 * Step);
    EXPECT_EQ(Heard(), "c6 6, c3 2 false, c2 3 true");
}

TEST_F(EndlessRow, NeverRestsWithoutDataInFront) {
    Run("row:InitItems(3)");
    Heard();
    Run("row:OnItemClicked('c3')");
    Loop.Run(4 + 4);
    EXPECT_THAT(Heard(), HasSubstr("c3 2 true"));
    Run("row:OnButtonClicked(1)");
    Loop.Run(3 * Step);
    EXPECT_EQ(Heard(), "c5 2, c3 2 false, c2 3 true, c4 3, c2 3 false, c1 4 true, c3 4, c1 4 false, c0 0 true");
    Run("row:InitItems(0) row:OnButtonClicked(1)");
    Loop.Run(Step);
    EXPECT_EQ(Run("return row:GetMoveFlag()"), "False") << "there is nothing to look for";

    // Seven cards are in view, but there are only three pieces of data: the next card shows the first piece again.
    Build(9);
    Run("row:InitItems(3)");
    Heard();
    Run("row:OnButtonClicked(1)");
    EXPECT_THAT(Heard(), testing::StartsWith("c0 0, "));
}

TEST_F(EndlessRow, FollowsSwipes) {
    Run("row:InitItems(9) row.onInitializeItemLua = nil");
    const struct {
        const char* Axis;
        Vector2 Way;
        int Frames;
        const char* Selected;
    } cases[] = {
        {"2", {0, 60}, 4, "c4"}, {"2", {0, -60}, 4, "c5"},  {"2", {60, 12}, 4, ""},
        {"1", {60, 0}, 4, "c6"}, {"1", {-60, 80}, 4, "c5"}, {"1", {-90, 0}, 1, "c4"},  // the whole swipe in one frame
    };
    for (const auto& swipe : cases) {
        SCOPED_TRACE(swipe.Axis + ToText(swipe.Way));
        Run(std::string("row.m_dirType = ") + swipe.Axis);
        Heard();
        Drag(Middle, swipe.Way, swipe.Frames);
        Loop.Run(Step);
        const std::string heard = Heard();
        if (*swipe.Selected)
            EXPECT_THAT(heard, testing::MatchesRegex(std::string(".*") + swipe.Selected + " . true"));
        else
            EXPECT_EQ(heard, "");
    }
}

TEST_F(EndlessRow, IsWholeAgainAfterAnInterruption) {
    const auto isWhole = testing::MatchesRegex("\\(c.@0\\) c.@100 c.@200 c.@300 c.@400 c.@500 \\(c.@600\\)");
    Run("row:InitItems(9)");
    for (const char* const interruption : {"row.SceneObject:SetActive(false)", "row.Enabled = false"})
        for (const int frames : {2, 4}) {  // 4 frames reach the second of two steps to c3; after that, c3 is only one step away
            SCOPED_TRACE(interruption + ToText(frames));
            Run("row:OnItemClicked('c3')");
            Loop.Run(frames);
            Heard();
            Run(interruption);
            const std::string cards = Cards();
            EXPECT_THAT(cards, isWhole);
            Loop.Run(20);
            Run("row.SceneObject:SetActive(true) row.Enabled = true");
            Loop.Run();
            EXPECT_THAT(Heard(), HasSubstr(" true")) << "one is selected again";
            EXPECT_EQ(Cards(), cards);
            Run("row:InitItems(9)");
        }
    Run("row.SceneObject:SetActive(false) row:OnButtonClicked(1)");
    Loop.Run(3);
    Run("row.SceneObject:SetActive(true)");
    EXPECT_THAT(Cards(), isWhole);

    // Once a card has been added, InitItems records the places of all cards again, also in the middle of a step.
    AddCard(7, *RectTransform::Of(&Row->GetTransform()));
    Run("row:OnButtonClicked(1)");
    Loop.Run(2);
    Heard();
    Run("row:InitItems(9)");
    EXPECT_THAT(Heard(), testing::EndsWith(" 0, " + Row->GetTransform().Child(6)->Name() + " 0 true"));
    Run("row:OnButtonClicked(2)");
    Loop.Run(Step);
    for (int i = 0; i < 8; ++i)
        EXPECT_EQ(RectTransform::Of(Row->GetTransform().Child(i))->AnchoredPosition().x, 100.0f * static_cast<float>(i));
}

// The second step of a move fails, as the script that fills the entering card throws. So this card is hidden again, and
// its Close function destroys all cards but two.
TEST_F(EndlessRow, RestsWhenACardThatGoesTakesTheOthersAlong) {
    Row->GetTransform().Child(0)->GetSceneObject().AddComponent<UI_Loading_Update>();
    Run(R"(
        row:InitItems(9)
        row.selectIndex = 2
        function row.onInitializeItemLua(card)
            if card.Name ~= 'c0' then return end
            card:SetActive(true)
            error('torn')
        end
        c0 = {Close = function()
            for i = 6, 2, -1 do SceneObject.DestroyNow(row.SceneObject.Transform:Child(i).SceneObject) end
            hear(pcall(row.InitItems, row, 9))
        end}
        row:OnItemClicked('c5')
    )");
    Heard();
    Loop.Run(3 * Step);
    EXPECT_THAT(Heard(), HasSubstr("needs three children"));
}

// InitItems is called in the middle of a step. It hides a card whose Close function begins another step, and then the
// script that fills the cards destroys one of them.
TEST_F(EndlessRow, RestsWhenItIsFilledAnewAndHasNoCards) {
    Row->GetTransform().Child(0)->GetSceneObject().AddComponent<UI_Loading_Update>();
    Run("row:InitItems(9) row:OnButtonClicked(1)");
    AddCard(7, *RectTransform::Of(&Row->GetTransform()));
    Run(R"(
        c0 = {Close = function() row:OnButtonClicked(2) end}
        function row.onInitializeItemLua(card, index)
            if index == 0 then SceneObject.DestroyNow(card) end
        end
        hear(pcall(row.InitItems, row, 9))
    )");
    Loop.Run(3 * Step);
    EXPECT_EQ(Run("return row:GetMoveFlag()"), "False");
}

// The row's callbacks change, hide or destroy the row and its cards at random, or throw.
TEST_F(EndlessRow, StandsWhateverScriptsDo) {
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const char* const begin = R"(
        act = storm(function()
            local what, where = math.random(18), math.random(0, 7)
            if what < 4 then row:InitItems(where)
            elseif what < 7 then row:OnButtonClicked(where)
            elseif what < 10 then row:OnItemClicked('c' .. where)
            elseif what == 10 then row.SceneObject:SetActive(not row.SceneObject.IsActive)
            elseif what == 11 then row.Enabled = not row.Enabled
            elseif what == 12 then row.selectIndex = where == 7 and -2 ^ 31 or where % 3 - 1
            elseif what == 13 then SceneObject.DestroyNow(row.SceneObject.Transform:Child(where).SceneObject)
            elseif what == 14 then row.shouldFilter = where > 5
            elseif what == 15 and where == 0 then SceneObject.DestroyNow(row.SceneObject) end
            return what == 16
        end)
        row.onInitializeItemLua, row.onItemSelectedLua = act, act
    )";
    Run(begin);
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); round > 0; --round) {
        if (!Row || Row->GetTransform().ChildCount() < 3) {
            DestroyNow(SceneObject::Find("view"));
            Build(Random::Integer(2, 9));
            Run(begin);
        }
        switch (Random::Integer(0, 6)) {
        case 0: Drag(Middle, {Random::Float(-90, 90), Random::Float(-90, 90)}, Random::Integer(1, 4)); break;
        case 1: Run("act()"); break;
        case 2: Row->GetSceneObject().SetActive(true); break;
        case 3: Row->SetEnabled(true); break;
        default: Loop.Run();
        }
    }
    DestroyNow(SceneObject::Find("view"));
    Build(7);
    Run("row:InitItems(10) row:OnButtonClicked(1)");
    Loop.Run(Step);
    EXPECT_EQ(Cards(), "(c6@0) c0@100 c1@200 c2@300 c3@400 c4@500 (c5@600)");
    DestroyNow(SceneObject::Find("view"));
    Loop.Run(2);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty());
}
