/*
 * Taps the buttons of a layout whose stored listeners call methods of an item slot, then reads
 * through scripts what became of the slot's children. The fixture supplies the script function
 * `parts` and the layout text of a button. The steps of the first test build on one another, so
 * their order matters. The second test stands apart and takes a list of functions from JSON and
 * back.
 */
#include "client/ui/controls/JsonWindowConfigNodeMList.h"

#include "engine/object/Class.h"
#include "engine/object/FieldJson.h"
#include "tests/Logged.h"
#include "tests/ui/controls/ControlScreen.h"

using testing::IsEmpty;

namespace {

class ItemSlot : public ControlScreen {
protected:
    ItemSlot() {
        // Child counts from 0, so the loop ends at ChildCount - 1. A hidden child is listed with a
        // '-' before its name.
        Run(R"(function parts(slot)
                   local names = {}
                   for i = 0, slot.Transform.ChildCount - 1 do
                       local part = slot.Transform:Child(i).SceneObject
                       names[#names + 1] = (part.IsActive and '' or '-') .. part.Name
                   end
                   return table.concat(names, ' ')
               end)");
    }
    // A button whose listener is stored in content.
    static std::string Button(const std::string& name, int place, const std::string& listener) {
        return "Object '" + name + "' {RectTransform {AnchoredPosition = {" + ToText(place) +
               ", 200}}, Image {Sprite = 'Lit'}, Button {OnClick = {{Target = 'slot', " + listener + "}}}},";
    }
};

}  // namespace

TEST_F(ItemSlot, IsFilledAndChosenByTheButtonsOfItsLayout) {
    // Made before the layout is opened, so that errors while loading it count too.
    const ::Logged log(Log::Level::Error);
    Open(Button("put", -400, "Method = 'setContent', What = 'Object', Other = 'berry'") +
         Button("change", -200, "Method = 'changeContent', What = 'Object', Other = 'change'") +
         Button("choose", 0, "Method = 'onChoosed', What = 'Nothing'") + Button("leave", 200, "Method = 'unChoosed', What = 'Nothing'") +
         Button("delete", 400, "Method = 'deleteContent', What = 'Nothing'") + R"(
            Object "berry" {RectTransform {AnchoredPosition = {50, 0}, LocalScale = {2, 2, 2}}, Image {Sprite = "Own", Color = "#ff0000"}},
            Object "plate" {RectTransform {AnchoredPosition = {50, 0}}, Image}, Object "ring" {RectTransform, Image},
            Object "slot" {RectTransform {AnchoredPosition = {50, 0}}, UI_Item_Container {BottomImage = "plate", TopMarkImage = "ring"}, Object "count"},
            Object "bare" {RectTransform, UI_Item_Container {contentName = "thing"}, Object "count"})");
    EXPECT_EQ(See("parts(slot)"), "Panel count -mark");
    // The slot has no content to change yet, and gets none by this: after `put` there is just one.
    Tap("change");
    Tap("put");
    EXPECT_EQ(See("parts(slot)"), "Panel content count -mark");
    Run("content = slot.Transform:Child(1).SceneObject image = content:GetComponent(Image)");
    // Sprite "Own", green 0, scale 1: the content looks like `berry`, but doesn't take over its
    // scale of 2.
    EXPECT_EQ(See("image.Sprite.Name .. image.Color.g .. content.Transform.LocalScale.x"), "Own01");
    EXPECT_EQ(See("('%.3f'):format(content.Transform.AnchoredPosition.x)"), "0.000") << "where its template is";
    Tap("change");
    EXPECT_EQ(See("image.Sprite.Name .. image.Color.g"), "Lit0");
    Tap("put");
    Tap("delete");
    EXPECT_EQ(See("parts(slot)"), "Panel content content count -mark");
    // The second tap leaves the mark visible, so choosing is not a toggle.
    Tap("choose");
    Tap("choose");
    EXPECT_EQ(See("parts(slot)"), "Panel content content count mark");
    Tap("leave");
    EXPECT_EQ(See("parts(slot)"), "Panel content content count -mark");

    // `bare` has no images of its own to show, and is given nil and an object without an Image. It
    // still ends with a single `thing`, and logs no error.
    Run("bare = bare:GetComponent(UI_Item_Container) bare:onChoosed() bare:unChoosed() bare:changeContent(change) bare:changeContent(nil) "
        "bare:setContent(nil) bare:setContent(berry) bare:changeContent(slot)");
    EXPECT_EQ(See("parts(bare)"), "count thing");
    EXPECT_THAT(log.Lines, IsEmpty());
}

TEST(JsonWindowConfig, IsAListOfFunctions) {
    ClassInfo::DescribeAll();
    // Has to equal the output of Write to the character, field order included. The second node
    // shows that empty and zero fields are written too.
    constexpr const char* Text = R"json({"functionNodeList":[{"Name":"bag","Title":"Bag","Index":3,"ScriptString":"OpenBag()"},)json"
                                 R"json({"Name":"","Title":"","Index":0,"ScriptString":""}]})json";
    JsonWindowConfigNodeMList list;
    EXPECT_EQ(FieldJson::Write(list).Write(), R"({"functionNodeList":[]})");
    FieldJson::Read(Json::Parse(Text), list);
    ASSERT_EQ(list.functionNodeList.size(), 2u);
    EXPECT_EQ(list.functionNodeList[0].ScriptString, "OpenBag()");
    EXPECT_EQ(FieldJson::Write(list).Write(), Text);
}
