#include "engine/object/Passes.h"

#include "engine/log/Log.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <vector>

namespace {

// Compares the Ids, which grow with every new object.
bool MadeEarlier(const Behaviour* a, const Behaviour* b) {
    return static_cast<std::uint32_t>(a->Id()) < static_cast<std::uint32_t>(b->Id());
}

// Calls every component that is active and enabled, oldest first. `hook` is the name for error texts.
template <class F> void Tell(const char* hook, F call) {
    std::vector<Behaviour*> active;
    for (std::uint32_t slot = 1; slot < ObjectTable::SlotCount; ++slot)
        if (auto* behaviour = dynamic_cast<Behaviour*>(ObjectTable::Slots[slot].Target))
            if (behaviour->IsActiveAndEnabled())
                active.push_back(behaviour);
    std::sort(active.begin(), active.end(), MadeEarlier);
    for (Behaviour* behaviour : active) {
        try {
            if (behaviour->IsActiveAndEnabled())
                call(*behaviour);
        } catch (...) {
            Lifecycle::ReportError(*behaviour, hook);
        }
    }
}

}  // namespace

// The started components that get a certain per-frame hook, sorted by turn. Disabled ones are removed when their turn
// comes, and enabled ones first go to separate vectors: so enabling and disabling don't shift the whole list each time.
class Passes::HookList {
public:
    constexpr explicit HookList(std::uint8_t bit) : m_Bit(bit) {}

    void Add(Behaviour& behaviour, int order) {
        if (behaviour.m_Lists & m_Bit)
            return;
        behaviour.m_Lists |= m_Bit;
        const Entry entry{std::int64_t{order} * (std::int64_t{1} << 32) + static_cast<std::uint32_t>(behaviour.Id()), &behaviour};
        if (entry.Turn > m_Reached) {
            m_Soon.push_back(entry);
            std::push_heap(m_Soon.begin(), m_Soon.end(), LaterFirst);
        } else {
            m_New.push_back(entry);
        }
    }

    template <void (Behaviour::*Hook)()> void Run(const char* hookName) {
        TakeIn();
        m_Reached = std::numeric_limits<std::int64_t>::min();
        std::size_t next = 0, kept = 0;
        const Behaviour* current = nullptr;
        while (next < m_Entries.size() || !m_Soon.empty()) {
            try {
                while (next < m_Entries.size()) {
                    const Entry entry = m_Entries[next];
                    if (!m_Soon.empty() && m_Soon.front().Turn < entry.Turn) [[unlikely]]
                        break;
                    ++next;
                    if (!entry.Component->m_IsRunning) {
                        entry.Component->m_Lists &= ~m_Bit;
                        continue;
                    }
                    m_Entries[kept++] = entry;
                    m_Reached = entry.Turn;
                    current = entry.Component;
                    (entry.Component->*Hook)();
                }
                if (!m_Soon.empty()) {
                    std::pop_heap(m_Soon.begin(), m_Soon.end(), LaterFirst);
                    const Entry entry = m_Soon.back();
                    m_Soon.pop_back();
                    m_New.push_back(entry);
                    m_Reached = entry.Turn;
                    current = entry.Component;
                    if (entry.Component->m_IsRunning)
                        (entry.Component->*Hook)();
                }
            } catch (...) {
                Lifecycle::ReportError(*current, hookName);
            }
        }
        m_Entries.resize(kept);
        m_Reached = std::numeric_limits<std::int64_t>::max();
    }

    void DropDestroyed() {
        const auto isDestroyed = [](const Entry& entry) { return entry.Component->IsDestroyed(); };
        std::erase_if(m_Entries, isDestroyed);
        std::erase_if(m_New, isDestroyed);
    }

private:
    struct Entry {
        std::int64_t Turn;  // FrameOrder or LateOrder in the upper 32 bits, the Id in the lower ones: so older components come first
        Behaviour* Component;
    };
    static bool Earlier(const Entry& a, const Entry& b) { return a.Turn < b.Turn; }
    static bool LaterFirst(const Entry& a, const Entry& b) { return a.Turn > b.Turn; }

    void TakeIn() {
        if (m_New.empty())
            return;
        std::sort(m_New.begin(), m_New.end(), Earlier);
        std::vector<Entry> merged(m_Entries.size() + m_New.size());
        std::merge(m_Entries.begin(), m_Entries.end(), m_New.begin(), m_New.end(), merged.begin(), Earlier);
        m_Entries = std::move(merged);
        m_New.clear();
    }

    const std::uint8_t m_Bit;
    std::vector<Entry> m_Entries;
    std::vector<Entry> m_New;   // merged into m_Entries when the next pass begins
    std::vector<Entry> m_Soon;  // enabled during a pass, before their turn, so they are still called in it: a heap
    // The turn of the component whose hook runs. Between passes it is the largest number, so that Add never uses m_Soon.
    std::int64_t m_Reached = std::numeric_limits<std::int64_t>::max();
};

struct Passes::Lists {
    HookList FirstUpdates{1}, Updates{2}, LateUpdates{4}, PhysicsSteps{8};
    static constexpr std::uint8_t ToStartBit = 16;
    std::vector<Behaviour*> ToStart;
    bool HasDestroyed = false;
};

constinit Passes::Lists Passes::s_Lists;

void Passes::Add(Behaviour& behaviour) {
    if (!behaviour.m_Started) {
        if (!(behaviour.m_Lists & Lists::ToStartBit)) {
            behaviour.m_Lists |= Lists::ToStartBit;
            s_Lists.ToStart.push_back(&behaviour);
        }
        return;
    }
    const ClassInfo& type = behaviour.GetClass();
    if (type.HasFrame)
        (type.FrameOrder < 0 ? s_Lists.FirstUpdates : s_Lists.Updates).Add(behaviour, type.FrameOrder);
    if (type.HasLateFrame)
        s_Lists.LateUpdates.Add(behaviour, type.LateOrder);
    if (type.HasPhysicsStep)
        s_Lists.PhysicsSteps.Add(behaviour, 0);
}

void Passes::Forget(const Behaviour& behaviour) {
    if (behaviour.m_Lists)
        s_Lists.HasDestroyed = true;
}

void Passes::Start() {
    std::vector<Behaviour*> toStart;
    toStart.swap(s_Lists.ToStart);
    std::sort(toStart.begin(), toStart.end(), MadeEarlier);
    for (Behaviour* behaviour : toStart)
        behaviour->m_Lists &= ~Lists::ToStartBit;
    for (Behaviour* behaviour : toStart) {
        // The component may be disabled by now: then it is added again when it is enabled. If an earlier OnStarted has
        // disabled and enabled it, it is in the new list already, for the next pass.
        if (!behaviour->m_IsRunning || (behaviour->m_Lists & Lists::ToStartBit))
            continue;
        behaviour->m_Started = true;
        try {
            behaviour->OnStarted();
        } catch (...) {
            Lifecycle::ReportError(*behaviour, "OnStarted");
        }
        if (behaviour->m_IsRunning)
            Add(*behaviour);
    }
}

void Passes::FirstUpdates() { s_Lists.FirstUpdates.Run<&Behaviour::OnFrame>("OnFrame"); }

void Passes::Updates() { s_Lists.Updates.Run<&Behaviour::OnFrame>("OnFrame"); }

void Passes::LateUpdates() { s_Lists.LateUpdates.Run<&Behaviour::OnLateFrame>("OnLateFrame"); }

void Passes::PhysicsStep() { s_Lists.PhysicsSteps.Run<&Behaviour::OnPhysicsStep>("OnPhysicsStep"); }

void Passes::RemoveDestroyed() {
    Lifecycle::RunRemovals();
    if (s_Lists.HasDestroyed) {
        s_Lists.HasDestroyed = false;
        for (HookList* list : {&s_Lists.FirstUpdates, &s_Lists.Updates, &s_Lists.LateUpdates, &s_Lists.PhysicsSteps})
            list->DropDestroyed();
        std::erase_if(s_Lists.ToStart, [](const Behaviour* behaviour) { return behaviour->IsDestroyed(); });
    }
    ObjectTable::FreeDestroyed();
}

void Passes::TellPaused(bool paused) {
    Tell("OnAppPaused", [paused](Behaviour& behaviour) { behaviour.OnAppPaused(paused); });
}

void Passes::TellQuit() {
    Tell("OnAppQuit", [](Behaviour& behaviour) { behaviour.OnAppQuit(); });
}

void Passes::DestroyEverything() {
    Scenes::UnloadAll();
    RemoveDestroyed();
}
