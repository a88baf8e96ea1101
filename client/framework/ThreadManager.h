#pragma once

#include "client/framework/messages/Manager.h"
#include "client/framework/messages/NotiConst.h"
#include "engine/script/Callback.h"

// Lets other threads report their progress: the main thread sends it on as messages.
class ThreadManager final : public Manager {
public:
    Callback<void(const NotiData&)> SyncEvent;  // gets each event before it is sent as a message

    // Any thread may call it.
    void AddEvent(NotiData event);

private:
    static const Class<ThreadManager> s_Class;

    void OnSyncEvent(const NotiData& event);
};
