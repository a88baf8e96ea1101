#include "engine/platform/PlatformService.h"

#include "engine/device/MainThread.h"
#include "engine/log/Log.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptValue.h"

void PlatformService::Answer(std::string object, std::string method, std::string text) {
    MainThread::Post([object = std::move(object), method = std::move(method), text = std::move(text)] {
        // The text may hold a login: it stays out of the log.
        if (SceneObject* receiver = SceneObject::Find(object))
            receiver->SendMessage(method, text);
        else
            Log::Warning("No object \"" + object + "\" for the platform's message " + method);
    });
}
