#include "client/ui/lists/UIDiffSizeWarpContent.h"
#include "client/ui/lists/UIGroupWarpContent.h"
#include "client/ui/lists/UIWarpContent.h"
#include "tests/ui/lists/ListPanel.h"

namespace {

// Each run uses a new list in the same way, but another one of the list's calls to scripts throws. Then at most the row that the
// script was filling stays unfilled, until it comes into view again. In the end, the list shows the same as when no script throws.
class FailingScripts : public ListPanel {
protected:
    // Scripts have try(method, ...), which calls a function of the list and swallows its error. Their callbacks run
    // called(), which throws in one of its calls, or filled(row, ...), which also gives the row a name.
    FailingScripts() {
        Run(R"(
            function try(method, ...) pcall(list[method], list, ...) end
            function called()
                calls = calls + 1
                if calls == failing then error('torn') end
            end
            function filled(row, ...)
                called()
                row.Name = table.concat({'filled', ...}, ' ')
            end
        )");
    }

    // Lets a player use a new list. Returns the size of its content afterwards, and the rows in view at several places. The call
    // with the number `failing` throws; 0: none does.
    template <class List> std::string Play(int failing, const std::string& fields, const std::string& start, const std::string& change) {
        Build<List>();
        Give(fields);
        Run("calls, failing = 0, " + ToText(failing));
        Run(start);
        Loop.Run(2);
        for (const float place : {120.0f, 300.0f, 0.0f, 0.0f, 0.0f}) {
            ScrollTo(0, place);
            Pull(place > 0 ? 10.0f : -60.0f);
            ExpectFilled();
        }
        Run(change);
        Loop.Run();
        ExpectFilled();
        m_Calls = std::stoi(Run("failing = nil return calls"));
        std::string seen = ToText(View->Content()->SizeDelta());
        ScrollTo(0, 900);
        for (const float place : {1.0f, 210.0f, 430.0f}) {
            ScrollTo(0, place);
            seen += "\n" + Rows();
        }
        DestroyNow(&View->GetSceneObject());
        return seen;
    }
    void ExpectFilled() { EXPECT_THAT(Rows(), testing::Not(testing::ContainsRegex("(row|head)[0-9]*@.*(row|head)[0-9]*@"))); }
    void Pull(float way) {
        Drag(Middle, {0, way});
        Wait(1.2);
    }
    template <class List> void FailEachOnce(const std::string& fields, const std::string& start, const std::string& change) {
        const std::string expected = Play<List>(0, fields, start, change);
        const int calls = m_Calls;
        EXPECT_GT(calls, 20);
        EXPECT_THAT(expected, testing::HasSubstr("filled"));
        for (int i = 1; i <= calls; ++i)
            EXPECT_EQ(Play<List>(i, fields, start, change), expected) << "call " << i;
    }

private:
    int m_Calls = 0;
};

}  // namespace

TEST_F(FailingScripts, OfAGrid) {
    FailEachOnce<UIWarpContent>(R"({"arrangement": 1, "cellHeight": 40, "cellHeightSpace": 10, "viewCount": 4, "visibleCount": 3})",
                                "list.onInitializeItemLua, list.onBeginDragLua, list.onStopLua = filled, called, called try('Init', 30)",
                                "try('AddItem', 2) try('DelItem', 0) try('AddItem', 30) try('AimAtFirstPos', 5)");
}

TEST_F(FailingScripts, OfGroups) {
    FailEachOnce<UIGroupWarpContent>(
        R"({"cellHeight": 40, "headerHeight": 30, "heightSpace": 10, "viewPixel": 150, "goHeaderPrefab": )" + ToText(Templates[1].Id()) +
            "}",
        R"(
            list.onBeginDragLua, list.onStopLua = called, called
            list.onInitializeItemLua = function(row, template, index) filled(row, template, index) end
            try('Init', {9, 2, 4}) try('ClickHeader', 0)
        )",
        "try('ClickHeader', 2) try('AddItem', 0, 2) try('AddHeader', 3) try('DelItem', 1, 1)");
}

TEST_F(FailingScripts, OfAChat) {
    FailEachOnce<UIDiffSizeWarpContent>(R"({"spacing": {"x": 0, "y": 10}})", R"(
            local function add(kind)
                return function()
                    called()
                    if not added[kind] then
                        for i = 0, 2 do list:AddItem(i, Vector2(200, 30 + i * 10), kind) end
                        added[kind] = true
                    end
                end
            end
            added = {}
            list.onInitializeItemLua, list.onHistoryAddLua, list.onNewItemAddLua = filled, called, called
            list.onLoadHistoryItemLua, list.onLoadNewItemLua = add(0), add(2)
            for i = 0, 14 do try('AddItem', i, Vector2(200, 40)) end
        )",
                                        "try('AddItem', 18, Vector2(200, 80)) try('Refresh')");
}
