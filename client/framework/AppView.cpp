/*
 * Keeps the text of the latest update message that carried a body.
 */
#include "client/framework/AppView.h"

#include "client/framework/NotiConst.h"
#include "engine/object/Class.h"

#include <algorithm>

void AppView::OnCreated() {
    // Removing before adding leaves the view listening; the other way round, it would end up
    // without these names.
    UnsubscribeView(*this, ListenedMessages());
    SubscribeView(*this, ListenedMessages());
}

void AppView::OnMessage(const IMessage& message) {
    const std::vector<std::string> names = ListenedMessages();
    // A message with a nil body leaves the previous text in place.
    if (std::ranges::find(names, message.Name()) != names.end() && !message.Body().IsNil())
        m_StatusText = message.Body().TextForm();
}

std::vector<std::string> AppView::ListenedMessages() {
    return {NotiConst::UPDATE_MESSAGE, NotiConst::UPDATE_EXTRACT, NotiConst::UPDATE_DOWNLOAD,
            NotiConst::UPDATE_PROGRESS};
}

const Class<AppView> AppView::s_Class("AppView", [](Builder<AppView>& c) { c.Base<View>(); });
