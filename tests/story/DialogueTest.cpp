/*
 * Plays dialogue stages from Lua and compares the callbacks that come back with expected lists. A
 * stage consists of steps and a step of actions that run side by side; the events that actions
 * fire decide whether the step, the stage or only the action ends. The tests go from the plain
 * order of callbacks over errors and delays to scripts that play other stages from within a
 * callback. The last one lets random scripts do all of this and then checks that no actions are
 * left over and that the DialogueMgr still works.
 */
#include "client/story/DialogueMgr.h"

#include "engine/object/SceneObject.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Has the Lua functions that dialogues call, GL_DialogueCtrl. They note each call in `heard`, as "start 101", and then call the function of
// the same name in `on`, if there is one: `on["start 101"] = function(action) ... end`. `actions` has the started actions by step_index.
class Dialogue : public GameWithPacks {
protected:
    // The table is stored by column, so the eight lists of step_index belong to the ids 1 to 8.
    // The last two digits of an index are its step: 101 and 201 together make up step 1 of stage
    // 1, and 102 is step 2. Stages 5 to 8 hold a text that is no number, null, a value that is no
    // list, and odd numbers.
    Dialogue()
        : GameWithPacks({{"lua/Config/normal/DialogueBase.json", R"({
              "id":         [1,               2,      3,         4,    5,        6,     7,         8],
              "step_index": [[101, 201, 102], [2, 3], [1, 2, 4], [1], [1, "x"], null, "1", [100, -101, 1.5, "1"]]
          })"}}) {
        // An action is stored in `actions` before its start is noted, so that a handler in `on`
        // can already fire its events. Entries are not removed when an action ends; an index names
        // the action that was started last with it.
        Run(R"(
            heard, actions, on = {}, {}, {}
            local function note(what, ...)
                table.insert(heard, what)
                if on[what] then on[what](...) end
            end
            GL_DialogueCtrl = {
                OnStartCallBack = function(action)
                    local index = action:GetStepInfo().step_index
                    actions[index] = action
                    note('start ' .. index, action)
                end,
                OnEndCallBack = function(stage, index) note(('end %d.%d'):format(stage, index)) end,
                OnCloseUICallBack = function() note 'close' end,
            }
            stories = LuaHelper.GetDialogueMgr()
            Event = DialogueMgr.eEventType
            function fire(index, ...) actions[index]:DialogueFireEvent(...) end
        )");
    }

    // Runs a chunk of Lua code. Returns the calls that GL_DialogueCtrl has noted meanwhile, or the text of the chunk's error.
    std::string Hear(const std::string& chunk) {
        // `heard` is emptied first, so callbacks from before this chunk don't show. If the chunk
        // fails, its error text is returned in place of the list and makes the comparison fail
        // visibly.
        const std::string result = Run("heard = {} " + chunk);
        return !result.empty() ? result : Run("return table.concat(heard, ', ')");
    }
    // Counts the actions as objects in the scene, whether or not the DialogueMgr still knows them.
    // The root may not exist yet, which counts as none.
    static int ActionsInScene() {
        const SceneObject* const root = SceneObject::Find("DialogueActionRoot");
        return root ? root->ChildCount() : 0;
    }
};

}  // namespace

TEST_F(Dialogue, StagesGoFromStepToStepAsTheirActionsSay) {
    // Each row goes on from the state that the row before it left, so their order matters.
    // ET_DESTROY ends one action without an end callback, and the next step starts once the last
    // action of a step is gone. ET_GO_NEXT_STEP ends all that remain. If step 2 exists,
    // ET_GO_NEXT_STAGE from step 1 still starts and ends it before the other stage begins, while
    // ET_CLOSE_STAGE skips it. ClearStage forgets the stage without any callback.
    const struct {
        const char* What;
        const char* Heard;
    } cases[] = {
        {"stories:PlayStage(1)", "start 101, start 201"},
        {"assert(stories.StageId == 1 and stories:GetCurStepActionCount() == 2 and actions[201].DStageID == 1 and actions[201].DStepID == 1)",
         ""},
        {"stories:PlayStage(0)", ""},
        {"fire(101, Event.ET_DESTROY)", ""},
        {"fire(201, Event.ET_DESTROY)", "start 102"},
        {"fire(102, Event.ET_GO_NEXT_STEP, 1)", "end 1.102, start 101, start 201"},
        {"fire(201, Event.ET_GO_NEXT_STEP)", "end 1.101, end 1.201, start 102"},
        {"fire(102, 9) fire(102, Event.ET_GO_NEXT_STEP, 2)", "end 1.102, start 102, end 1.102"},  // step 2 begins again, and ends
        {"assert(stories:GetCurStepActionCount() == 0)", ""},
        {"stories:PlayStage(1) fire(101, Event.ET_GO_NEXT_STAGE, 3)",
         "close, start 101, start 201, end 1.101, end 1.201, start 102, end 1.102, close, start 1"},
        {"fire(1, Event.ET_GO_NEXT_STEP)", "end 3.1, start 2"},
        {"fire(2, Event.ET_GO_NEXT_STEP)", "close, end 3.2"},  // step 3 is missing
        {"assert(stories:GetCurStepActionCount() == -1)", ""},
        {"stories:PlayStage(3) fire(1, Event.ET_CLOSE_STAGE, 4)", "start 1, end 3.1, close, start 1"},
        {"fire(1, Event.ET_GO_NEXT_STAGE)", "close, end 4.1, close"},
        {"stories:PlayStage(4) fire(1, Event.ET_GO_NEXT_STEP, -1)", "start 1, end 4.1"},
        {"stories:OnReset()", "close"},
        {"stories:PlayStage(2)", "close"},  // this stage has no step 1, and so ends at once
        {"assert(stories.StageId == 2)", ""},
        {"stories:PlayStage(8)", "close, start 1"},  // 1.5 is read as 2
        {"forgotten = actions[1] stories:ClearStage() stories:PlayStage(4)", "start 1"},
        {"stories:PlayStage(4)", "end 4.1, close, start 1"},
        {"stories:OnReset()", "end 4.1, close"},
    };
    for (const auto& [what, heard] : cases)
        EXPECT_EQ(Hear(what), heard) << what;
    EXPECT_THAT(Errors(), IsEmpty());
    // The action that ClearStage left behind is still in the scene after a frame, and nothing else
    // is.
    Loop.Run();
    EXPECT_EQ(ActionsInScene(), 1) << "the one of the stage that was forgotten";
    // The forgotten action was started by stage 8, so its own end is reported as 8.1. Its event
    // nevertheless closes stage 1, whose two actions go without end callbacks.
    EXPECT_EQ(Hear("stories:PlayStage(1) forgotten:DialogueFireEvent(Event.ET_CLOSE_STAGE)"), "start 101, start 201, end 8.1, close");
    EXPECT_EQ(Run("return stories:GetCurStepActionCount()"), "-1") << "it takes the other one along";
}

TEST_F(Dialogue, WhatCantBePlayedIsLogged) {
    EXPECT_THAT(Run("return stories.StageId"), HasSubstr("no dialogue is playing"));
    EXPECT_THAT(Run("actions[1] = SceneObject.New():AddComponent(DialogueAction) actions[1]:DialogueFireEvent()"),
                HasSubstr("invalid arguments to method: DialogueAction.DialogueFireEvent"));
    // An unknown id isn't even closed, while stages 6 and 7, which exist but have no list, report
    // a close.
    EXPECT_EQ(Hear("stories:PlayStage(9)"), "");
    EXPECT_THAT(Run("stories:GetCurStepActionCount()"), HasSubstr("the dialogue is in no step"));
    EXPECT_THAT(Errors(), ElementsAre("LoadDialogueCofig Error, _iIndex : 9"));
    EXPECT_EQ(Hear("stories:PlayStage(6)"), "close");
    EXPECT_THAT(Errors(), ElementsAre("step_index Can't convert to array.", "LoadDialogueCofig Error, _iIndex : 6"));
    EXPECT_EQ(Hear("stories:PlayStage(7)"), "close");
    EXPECT_EQ(Errors().size(), 2u);
    // The list of stage 5 can't be converted because of "x". This raises an error in the script
    // instead of a line in the log, and leaves the DialogueMgr in no step.
    EXPECT_THAT(Run("stories:PlayStage(5)"), HasSubstr("x"));
    // While no step is playing, an event that is out of range passes without a word. Once stage 4
    // plays, the same event is logged, and CT_BATTLE_END is not.
    EXPECT_EQ(Hear("assert(stories:GetCurStepActionCount() == -1) stories:FireEvent(eConditionType.CT_COUNT, 0) stories:PlayStage(4)"),
              "start 1");
    EXPECT_THAT(Errors(), IsEmpty());
    Run("stories:FireEvent(eConditionType.CT_BATTLE_END, 0) stories:FireEvent(eConditionType.CT_COUNT, 0)");
    EXPECT_THAT(Errors(), ElementsAre("[Dialogue]Stage event out of range!"));
    // Running past the last step is the normal end of a stage and isn't logged. Asking for step 9
    // by number is, hence one line for two endings.
    Run("stories:PlayStage(4) fire(1, Event.ET_GO_NEXT_STEP) stories:PlayStage(4) fire(1, Event.ET_GO_NEXT_STEP, 9)");
    ASSERT_EQ(Logged.size(), 1u);
    EXPECT_EQ(Logged[0].Text, "[Dialogue]Story 4 ends: it has no step 9.");
}

TEST_F(Dialogue, ActionsSpeakLaterAsLongAsTheyAreThere) {
    // With a number in front, DialogueFireEvent waits that many seconds. Action 101 goes after a
    // delay of 0, long before its function is due at 0.6 s, so the function must not run. Action
    // 201 is still there at that time, so its function runs and then step 2 starts. Even a delay
    // of 0 waits for a frame: both actions still count at the end of the chunk. A nil function is
    // accepted.
    Run(R"(
        stories:PlayStage(1)
        fire(101, 0, Event.ET_DESTROY, 0)
        actions[101]:DelayCallLuaFunction(0.6, function() table.insert(heard, 'too late') end)
        fire(201, 0.6, Event.ET_GO_NEXT_STEP, 2)
        actions[201]:DelayCallLuaFunction(0.6, function() table.insert(heard, 'in time') end)
        actions[201]:DelayCallLuaFunction(0, nil)
        assert(stories:GetCurStepActionCount() == 2)
        heard = {}
    )");
    Loop.Run();
    EXPECT_EQ(Run("return stories:GetCurStepActionCount()"), "1");
    Loop.Run(4);
    EXPECT_EQ(Run("return table.concat(heard, ', ')"), "in time, end 1.201, start 102");
    // Stage 4 replaces stage 1 while the delayed close of action 102 is pending. That close must
    // go with its action and not hit the new stage.
    Run("fire(102, 0.6, Event.ET_CLOSE_STAGE, 0) stories:PlayStage(4)");
    Loop.Run(4);
    EXPECT_EQ(Run("return stories.StageId"), "4");
    EXPECT_THAT(Errors(), IsEmpty());
}

// In each case, scripts call PlayStage(4) while another stage begins, goes on or ends.
TEST_F(Dialogue, AStageThatScriptsPlayFromWithinGoesOn) {
    // The inner PlayStage(4) wins in every row, but the stage it interrupts is first brought to
    // its end: the remaining end callbacks and the close come before start 1. In the first row 201
    // ends without having been announced, since both actions exist before the first one starts. In
    // the fifth row the outer PlayStage(1) gives way and starts nothing.
    const struct {
        const char* When;
        const char* What;
        const char* Heard;
    } cases[] = {
        {"start 101", "stories:PlayStage(1)", "start 101, end 1.101, end 1.201, close, start 1"},
        {"end 1.101", "stories:PlayStage(1) stories:OnReset()", "start 101, start 201, end 1.101, end 1.201, close, start 1"},
        {"end 1.101", "stories:PlayStage(1) fire(201, Event.ET_CLOSE_STAGE)", "start 101, start 201, end 1.101, end 1.201, close, start 1"},
        {"close", "stories:PlayStage(1) stories:OnReset()", "start 101, start 201, end 1.101, end 1.201, close, start 1"},
        {"close", "stories:PlayStage(3) stories:PlayStage(1)", "start 1, end 3.1, close, start 1"},
        {"close", "stories:PlayStage(2)", "close, start 1"},
        {"end 3.2", "stories:PlayStage(3) fire(1, Event.ET_GO_NEXT_STEP) fire(2, Event.ET_GO_NEXT_STAGE)",
         "start 1, end 3.1, start 2, close, end 3.2, start 1"},
    };
    for (const auto& [when, what, heard] : cases) {
        // The handler removes itself before it plays stage 4; otherwise the callbacks of that
        // stage could set it off again.
        const std::string nested = std::string("on = {['") + when + "'] = function() on = {} stories:PlayStage(4) end} ";
        EXPECT_EQ(Hear(nested + what), heard) << when << ": " << what;
        EXPECT_EQ(Run("return stories.StageId .. ' ' .. stories:GetCurStepActionCount()"), "4 1") << when << ": " << what;
        Loop.Run();
        EXPECT_EQ(ActionsInScene(), 1) << when << ": " << what;
        // Ends stage 4, so that the next row begins with no stage and its first callbacks are its
        // own.
        Run("stories:OnReset()");
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Dialogue, AnActionMayEndInItsFirstMoment) {
    // Action 101 removes itself while the step is still starting. 201 must start all the same, and
    // the step must not count as finished in between.
    EXPECT_EQ(Hear("on = {['start 101'] = function(action) action:DialogueFireEvent(Event.ET_DESTROY) end} stories:PlayStage(1)"),
              "start 101, start 201");
    // The same action fires its event again from within its own end callback. This must neither
    // end it twice nor start step 2 twice.
    EXPECT_EQ(Hear("on = {['end 1.201'] = function() fire(201, Event.ET_GO_NEXT_STEP, 2) end} fire(201, Event.ET_GO_NEXT_STEP)"),
              "end 1.201, start 102");
}

// Random scripts raise errors, and play, continue and end stages, also from within their callbacks. Afterwards, only actions of the stage
// that the DialogueMgr knows are left, and the next stage plays to its end.
TEST_F(Dialogue, RandomScriptsLeaveNothingBehind) {
    // A fixed seed repeats the same run, and the setting lets another one be tried.
    Run("math.randomseed(" + std::to_string(FuzzSetting("OMNI_FUZZ_SEED", 1)) + ")");
    // The metatable answers every lookup in `on` with chance, so each callback may do another
    // deed. `left` bounds how many: every nested deed uses one up, and at 0 the callbacks do
    // nothing, so the recursion ends. Stages 0 and 9 are drawn too, though they can't be played.
    // math.max keeps the draw valid when no action has started yet; all[1] is then nil and is
    // skipped.
    Run(R"(
        deeds = {
            function() error('by chance') end,
            function() stories:PlayStage(math.random(0, 9)) end,
            function() stories:OnReset() end,
            function()
                local all = {}
                for _, action in pairs(actions) do table.insert(all, action) end  -- also some that are over
                local action = all[math.random(math.max(#all, 1))]
                if action then action:DialogueFireEvent(math.random(0, 3), math.random(-1, 4)) end
            end,
        }
        left = 0
        function chance()
            if left > 0 and math.random() < 0.3 then
                left = left - 1
                deeds[math.random(#deeds)]()
            end
        end
        setmetatable(on, {__index = function() return chance end})
    )");
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 500); round > 0; --round) {
        for (int i = 0; i < 4; ++i)
            Run("left = 12 deeds[math.random(#deeds)]()");
        // Ends the chance deeds, so that the frame and the checks below run undisturbed.
        Run("left = 0");
        Loop.Run();
        // GetCurStepActionCount raises an error if no dialogue is in a step and may return -1.
        // Both mean that no action should be left, so both become 0.
        const std::string known =
            Run("local ok, count = pcall(stories.GetCurStepActionCount, stories) return ok and math.max(count, 0) or 0");
        ASSERT_EQ(std::to_string(ActionsInScene()), known) << "round " << round << ": " << Run("return table.concat(heard, ', ')");
        // Only the end of the list is compared, because a stage left by the random scripts may be
        // closed first and add its own callbacks.
        ASSERT_THAT(Hear("stories:PlayStage(3) fire(1, Event.ET_GO_NEXT_STEP) fire(2, Event.ET_GO_NEXT_STEP)"),
                    testing::EndsWith("start 1, end 3.1, start 2, close, end 3.2"))
            << "round " << round;
        Logged.clear();
    }
}
