/*
 * Draws a status text below five fixed hint lines. OnCreated subscribes to the update messages,
 * OnMessage stores the text of their bodies, and OnGui shows what is stored at the time.
 */
#include "client/framework/messages/AppView.h"

#include "client/framework/messages/NotiConst.h"
#include "engine/object/Class.h"

#include <algorithm>

void AppView::OnCreated() {
    // Unsubscribing must come first: done last, it would take away the names just added.
    UnsubscribeView(*this, ListenedMessages());
    SubscribeView(*this, ListenedMessages());
}

void AppView::OnMessage(const IMessage& message) {
    const std::vector<std::string> names = ListenedMessages();
    // The name is checked again here, so a direct call with another message changes nothing. A nil
    // body keeps the old text.
    if (std::ranges::find(names, message.Name()) != names.end() && !message.Body().IsNil())
        m_StatusText = message.Body().TextForm();
}

void AppView::OnGui(ImmediateGui& gui) {
    gui.Label({10, 120, 960, 50}, m_StatusText);

    gui.Label({10, 0, 500, 50}, "(1) 脚本绑定来自各个类的注册，编译时自动生成");
    gui.Label({10, 20, 500, 50}, "(2) 然后运行游戏：./play");
    gui.Label({10, 40, 500, 50}, "(3) 删除 build 文件夹即可清除所有生成的文件");
    gui.Label({10, 60, 900, 50}, "(4) 真机运行时 AppConst.DebugMode 应为 false，本地调试时设为 true");
    gui.Label({10, 80, 500, 50}, "(5) 有问题请到开发讨论组提问");
}

std::vector<std::string> AppView::ListenedMessages() {
    return {NotiConst::UPDATE_MESSAGE, NotiConst::UPDATE_EXTRACT, NotiConst::UPDATE_DOWNLOAD, NotiConst::UPDATE_PROGRESS};
}

const Class<AppView> AppView::s_Class("AppView", [](Builder<AppView>& c) { c.Base<View>(); });
