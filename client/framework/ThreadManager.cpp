/*
 * Carries events to the main thread, where the SyncEvent callback runs first and the message
 * follows.
 */
#include "client/framework/ThreadManager.h"

#include "client/framework/AppFacade.h"
#include "engine/device/MainThread.h"
#include "engine/object/Class.h"

void ThreadManager::AddEvent(NotiData event) {
    // The Ref lets the posted task notice that the manager was destroyed meanwhile; the event is
    // then dropped.
    MainThread::Post([self = Ref<ThreadManager>(this), event = std::move(event)] {
        if (self)
            self->OnSyncEvent(event);
    });
}

void ThreadManager::OnSyncEvent(const NotiData& event) {
    if (SyncEvent)
        SyncEvent(event);
    CachedFacade().SendMessageCommand(event.evName, event.evParam);
}

const Class<ThreadManager> ThreadManager::s_Class("VantorFramework.ThreadManager", [](Builder<ThreadManager>& c) { c.Base<Manager>(); });
