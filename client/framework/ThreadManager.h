#pragma once

#include "client/framework/messages/Manager.h"
#include "client/framework/messages/NotiConst.h"
#include "engine/script/Callback.h"

// How work on other threads tells of its progress: the main thread makes messages of it.
class ThreadManager final : public Manager {
public:
    Callback<void(const NotiData&)> SyncEvent;  // hears of each before the facade does

    // Any thread may call it.
    void AddEvent(NotiData event);

private:
    static const Class<ThreadManager> s_Class;

    void OnSyncEvent(const NotiData& event);
};
