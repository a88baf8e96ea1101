/*
 * Supplies Lua sources that each return a tree of objects, keyed by the resource path under which
 * the game looks for them. In each tree, a screen class sits on the root, and its fields refer to
 * the objects below by name. A name must therefore be the same in the field and in the object.
 */
#include "tests/boot/StartScreens.h"

namespace {

// One object may fill several fields, and then needs a component for each use: "Link 1" is in both
// Button_Jump and Text_Jump, so it has a Text and a Button. The two link lists and m_JumpUrls have
// two entries each, in the same order.
constexpr const char* UpdateScreen = R"(return Object "Update screen" {
    RectTransform,
    UI_ResUpdate_Panel_Update {
        m_RootObjs = {"Speed"}, m_BlackBG = "Black", Text_LoadingDescribe = "Status", Text_LoadingSpeed = "Speed",
        Text_LoadingFileName = "File", Slider_ProcessBar = "Bar", m_ObjProcessBar = "Bar", m_ObjProcessBarBase = "Bar",
        m_ObjResetCache = "Reset", Button_ResetCache = "Reset", Text_ResetCache = "Reset caption",
        m_ObjNodeLoadingRoot = "Pictures", Node_LoadingImg = "Frame", Image_Loading = "Picture", Button_LoadingImg = "Picture",
        Button_Jump = {"Link 1", "Link 2"}, Text_Jump = {"Link 1", "Link 2"}, m_JumpUrls = {"https://example.org/1", "https://example.org/2"},
    },
    Object "Black" {RectTransform}, Object "Status" {Text}, Object "Speed" {Text}, Object "File" {Text}, Object "Bar" {Slider},
    Object "Reset" {Image, Button, Object "Reset caption" {Text}}, Object "Pictures" {RectTransform, Object "Frame", Object "Picture" {Image, Button}},
    Object "Link 1" {Text, Button}, Object "Link 2" {Text, Button},
})";

constexpr const char* Notice = R"(return Object "Notice" {
    RectTransform,
    UI_LoginNotice_Panel_Update {m_TextTitle = "Title", m_TextContent = "Content", m_TextBtn = "Caption", m_ButtonGoto = "Go"},
    Object "Title" {Text}, Object "Content" {TextPic}, Object "Go" {Image, Button, Object "Caption" {Text}},
})";

// "OK" is both the button and its own caption. The update tests find it by this name and click its
// Button, so renaming it would leave their questions unanswered.
constexpr const char* MessageBox = R"(return Object "Box" {
    RectTransform,
    UI_MessageBox_Update {
        btn_bg = "Anywhere", btn_close = "Close", btn_ok = "OK", text_btn_ok = "OK", image_btn_icon_obj = "Icon", btn_cancel = "No",
        text_btn_cancel = "No", text_title_obj = "Box title", text_title = "Box title", text_content = "Question",
    },
    Object "Anywhere" {Image, Button}, Object "Close" {Image, Button}, Object "OK" {Button, Text}, Object "Icon", Object "No" {Button, Text},
    Object "Box title" {Text}, Object "Question" {Text},
})";

}  // namespace

// Builds a new map at each call, so a caller may change its copy. Callers that pick one screen
// with at() get an exception if its path is changed here.
std::map<std::string, std::string> StartScreens() {
    return {{"resources/UIPrefab/UI_ResUpdate_Panel.lua", UpdateScreen},
            {"resources/UIPrefab/UI_ServerNotice_Panel.lua", Notice},
            {"resources/UIPrefab/UI_MessageBox_Local.lua", MessageBox}};
}
