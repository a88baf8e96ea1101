#include "engine/events/SendEvent.h"

#include "engine/base/Errors.h"
#include "engine/base/Stack.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/SceneObject.h"

#include <vector>

namespace {

// Stops handlers that send one another events without end: throws when an event has led to too many more.
class Sending {
public:
    Sending() {
        constexpr int MostAtOnce = 10'000;
        if (s_Sent == MostAtOnce)
            throw RangeError("Events lead to more events without end.");
        m_IsFirst = s_Sent++ == 0;
    }
    ~Sending() {
        if (m_IsFirst)
            s_Sent = 0;
    }
    Sending(const Sending&) = delete;

private:
    static inline int s_Sent = 0;  // the outermost event, and all that were sent while its handlers ran
    bool m_IsFirst;
};

bool TakesEvents(const Component& component) {
    if (component.IsDestroyed() || !component.GetSceneObject().IsActiveInHierarchy())
        return false;
    const auto* const behaviour = dynamic_cast<const Behaviour*>(&component);
    return !behaviour || behaviour->IsEnabled();
}

}  // namespace

bool detail::SendEvent(SceneObject* object, HandlerTest isHandler, const char* hook, const std::function<void(Component&)>& call) {
    if (!object || !object->IsActiveInHierarchy())
        return false;
    RequireStack();
    const Sending sending;
    // A handler may add and remove components, and destroy the object.
    std::vector<Component*> handlers;
    for (Component* component : object->Components())
        if (TakesEvents(*component) && isHandler(*component))
            handlers.push_back(component);
    for (Component* handler : handlers) {
        if (!TakesEvents(*handler))
            continue;
        try {
            call(*handler);
        } catch (...) {
            Lifecycle::ReportError(*handler, hook);
        }
    }
    return !handlers.empty();
}

SceneObject* detail::FindHandler(SceneObject* object, HandlerTest isHandler) {
    for (; object; object = object->Parent())
        for (const Component* component : object->Components())
            if (TakesEvents(*component) && isHandler(*component))
                return object;
    return nullptr;
}
