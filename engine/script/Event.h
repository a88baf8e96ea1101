#pragma once

#include "engine/object/FieldType.h"
#include "engine/script/Callback.h"
#include "engine/script/ScriptValue.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <iterator>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// A listener that is stored in a layout or scene: a function that scripts can call, too. The target is the object that
// has the function, or the scene object of a component that has it.
struct StoredListener {
    enum class Passes : std::int32_t { EventArgument, Nothing, Bool, Int, Float, Text, Object };

    Ref<Object> Target;
    std::string Method;
    // Which argument the function gets: the event's own, none, or the one in Number, Text or Other.
    Passes What = Passes::EventArgument;
    float Number = 0;   // the argument if What is Bool, Int or Float
    std::string Text;   // the argument if What is Text
    Ref<Object> Other;  // the argument if What is Object

private:
    static const Class<StoredListener> s_Class;
};

template <class... A> class Event;
template <class... A> class Callbacks;

namespace Bind {

// An event as scripts see it: a list of functions that are called when something happens. An error in one of them keeps
// the later ones from being called.
class EventLink : public std::enable_shared_from_this<EventLink> {
public:
    virtual ~EventLink() = default;
    // Has the function called whenever this happens. An owner becomes the function's first argument.
    virtual void Add(const ScriptFunction& function, const ScriptTable& owner) = 0;
    // Takes the function, and the owner if there was one, as they were given to Add.
    virtual void Remove(const ScriptFunction& function, const ScriptTable& owner) = 0;
    // Replaces all added listeners with `count` functions from the Lua stack, the first at index `first`.
    virtual void Assign(lua_State* state, int first, int count) = 0;
    virtual void RemoveAll() = 0;  // functions that are stored in content stay
    // Pushes the added listeners on the Lua stack, as functions, and returns how many.
    virtual int PushListeners(lua_State* state) const = 0;
    virtual int Count() const = 0;                      // how many functions there are, with those stored in content
    virtual void Raise(const Argument* arguments) = 0;  // calls all functions with these arguments
    virtual const CallbackType& Type() const = 0;
};

void PushEvent(lua_State* state, std::shared_ptr<EventLink> event);
void PushCallbacks(lua_State* state, const EventLink& event);
void MakeRoom(lua_State* state, std::size_t values);  // on the Lua stack; ScriptError when there is too little
EventLink* EventAt(lua_State* state, int index);  // null when the value there is anything else
// Replaces the event's added listeners with what a script assigns: a function, a sum of several functions, the
// listeners of another event, or nil.
void AssignEvent(EventLink& event, const Argument& argument);

template <class E> struct ConvertEvent {
    static constexpr ValueType Type{
        .Kind = ValueKind::Any, .MayBeMissing = true, .Push = PushValue<E>, .Assign = [](void* event, const Argument& argument) {
            AssignEvent(static_cast<E*>(event)->GetList(), argument);
        }};
    static E Take(const Argument& argument) {
        E event;
        if (const auto* same = dynamic_cast<typename E::List*>(EventAt(argument.State, argument.Index)))
            event.GetList() = *same;  // with its stored listeners
        else
            AssignEvent(event.GetList(), argument);
        return event;
    }
};
template <class... A> struct Convert<Event<A...>> : ConvertEvent<Event<A...>> {
    static void Push(lua_State* state, const Event<A...>& event) { PushEvent(state, event.GetList().shared_from_this()); }
};
template <class... A> struct Convert<Callbacks<A...>> : ConvertEvent<Callbacks<A...>> {
    static void Push(lua_State* state, const Callbacks<A...>& event) { PushCallbacks(state, event.GetList()); }
};

// Calls the stored listeners' methods with the event's argument or their own.
void CallStored(const std::vector<StoredListener>& listeners, const ScriptValue& eventArgument);

}  // namespace Bind

// A list of callbacks that all run when something happens: those stored in the layout first, then the others in the
// order in which they were added.
//
//     Event<float> OnValueChanged;
//     slider->OnValueChanged.Add(this, &VolumePanel::SetVolume);
//
// Listeners may change the list while it runs, and destroy its owner: the ones that were there at the start are called.
// An error in one of them reaches the caller, and the later ones aren't called. Scripts may still hold the event after
// its owner was deleted: then it has no listeners any more, and takes none.
//
// Registered with Saved, an event gets its stored listeners from layouts, as a list.
template <class... A>
class Event {
public:
    using Listener = Callback<void(A...)>;

    Event() = default;
    ~Event() {
        if (m_List)
            m_List->End();
    }
    Event(const Event& other) : m_List(other.m_List ? std::make_shared<List>(*other.m_List) : nullptr) {}
    Event& operator=(const Event& other) {
        if (this != &other && (m_List || other.m_List))
            GetList() = other.m_List ? *other.m_List : List();
        return *this;
    }

    void Add(Listener listener) { GetList().Add(std::move(listener)); }
    template <class T, class M> void Add(T* owner, M method) { GetList().Add(Listener(owner, method)); }
    // Removes the listener that equals this one; if there are several, only the last. Does nothing when there is none.
    void Remove(const Listener& listener) {
        if (m_List)
            m_List->Remove(listener);
    }
    template <class T, class M> void Remove(T* owner, M method) { Remove(Listener(owner, method)); }
    // Removes all added listeners, but not the stored ones.
    void RemoveAll() {
        if (m_List)
            m_List->RemoveAll();
    }
    // Replaces all added listeners with this one. An empty one only removes them.
    Event& operator=(Listener listener) {
        RemoveAll();
        if (listener)
            Add(std::move(listener));
        return *this;
    }

    void SetStored(std::vector<StoredListener> listeners) { GetList().Stored = std::move(listeners); }

    int Count() const { return m_List ? m_List->Count() : 0; }
    explicit operator bool() const { return Count() != 0; }

    void operator()(A... arguments) const {
        if (const auto list = m_List)  // a listener may destroy the owner
            list->Raise(arguments...);
    }

    // A copy of the added listeners, for callers that call them one by one.
    std::vector<Listener> Listeners() const { return m_List ? m_List->Copy() : std::vector<Listener>(); }

private:
    template <class E> friend struct Bind::ConvertEvent;
    friend struct Bind::Convert<Event>;
    friend struct Bind::Convert<Callbacks<A...>>;
    friend struct detail::IsList<Event>;

    struct List final : Bind::EventLink {
        List() = default;
        List(const List& other) : Bind::EventLink(), Stored(other.Stored), Listeners(other.Listeners) {}
        List& operator=(const List& other) {
            Stored = other.Stored;
            Listeners = other.Listeners;
            return *this;
        }

        std::vector<StoredListener> Stored;
        // Copied on write (ToChange): a Raise goes on with the listeners it began with, and copies of an event share them.
        std::shared_ptr<std::vector<Listener>> Listeners;

        std::vector<Listener> Copy() const { return Listeners ? *Listeners : std::vector<Listener>(); }
        void Replace(std::vector<Listener> listeners) { Listeners = std::make_shared<std::vector<Listener>>(std::move(listeners)); }
        std::vector<Listener>& ToChange() {
            if (!Listeners || Listeners.use_count() > 1)
                Replace(Copy());
            return *Listeners;
        }

        void Add(Listener listener) {
            auto& listeners = ToChange();
            // Before the vector would grow, removes listeners whose owners were destroyed: an event may see thousands
            // of panels come and go.
            std::vector<Listener> over;  // destroyed last, as what they captured may use this event in its destructor
            if (listeners.size() == listeners.capacity()) {
                const auto end = std::ranges::stable_partition(listeners, std::not_fn(&Listener::IsOver)).begin();
                over.assign(std::make_move_iterator(end), std::make_move_iterator(listeners.end()));
                listeners.erase(end, listeners.end());
            }
            listeners.push_back(std::move(listener));
        }
        void Remove(const Listener& listener) {
            for (std::size_t i = Listeners ? Listeners->size() : 0; i-- > 0;)
                if ((*Listeners)[i] == listener) {
                    auto& listeners = ToChange();
                    const Listener gone = std::move(listeners[i]);
                    listeners.erase(listeners.begin() + static_cast<std::ptrdiff_t>(i));
                    return;
                }
        }
        void Raise(const A&... arguments) const {
            const auto listeners = Listeners;
            if (!Stored.empty())
                Bind::CallStored(Stored, FirstOf(arguments...));
            if (listeners)
                for (const Listener& listener : *listeners)
                    listener(arguments...);
        }
        static ScriptValue FirstOf() { return {}; }
        static ScriptValue FirstOf(const auto& first, const auto&...) { return first; }
        template <class T>
            requires requires(T& record) { record.shared_from_this(); }
        static ScriptValue FirstOf(T* const& record, const auto&...) {
            return record ? ScriptValue(std::shared_ptr<T>(record->shared_from_this(), record)) : ScriptValue();
        }

        // If the function stands for a native callback (PushCallback), returns that callback, so that Remove finds it.
        static Listener ListenerOf(const ScriptFunction& function, const ScriptTable& owner) {
            return owner ? Listener(function, owner) : ScriptValue(function).template As<Listener>();
        }
        void Add(const ScriptFunction& function, const ScriptTable& owner) override {
            if (function && !m_IsOver)
                Add(ListenerOf(function, owner));
        }
        void Remove(const ScriptFunction& function, const ScriptTable& owner) override { Remove(ListenerOf(function, owner)); }
        void Assign(lua_State* state, int first, int count) override {
            std::vector<Listener> listeners;
            for (int i = 0; i < count; ++i)
                listeners.push_back(Bind::Convert<Listener>::Take({.State = state, .Index = first + i}));
            Replace(std::move(listeners));
        }
        int PushListeners(lua_State* state) const override {
            auto listeners = Copy();
            std::erase_if(listeners, [](const Listener& listener) { return !listener; });  // functions of a closed state, or released ones
            Bind::MakeRoom(state, listeners.size());
            for (const Listener& listener : listeners)
                Bind::Push(state, listener);
            return static_cast<int>(listeners.size());
        }
        void RemoveAll() override { Listeners = nullptr; }
        int Count() const override { return static_cast<int>(Stored.size() + (Listeners ? Listeners->size() : 0)); }
        void Raise(const Bind::Argument* arguments) override {
            const Listener raise(nullptr, [this](A... values) { Raise(values...); });
            Bind::CallbackTraits<void(A...)>::Call(nullptr, raise, arguments);
        }
        const Bind::CallbackType& Type() const override { return Bind::CallbackTypeOf<void(A...)>; }

        // Called when the owner is deleted. Removes all listeners: a script's listener that refers to this event
        // would be a reference cycle.
        void End() {
            m_IsOver = true;
            Stored.clear();
            RemoveAll();
        }

    private:
        bool m_IsOver = false;
    };

    // Most events never have listeners, so the list is only made when it is first used.
    List& GetList() const {
        if (!m_List)
            m_List = std::make_shared<List>();
        return *m_List;
    }

    mutable std::shared_ptr<List> m_List;
};

// An event that scripts see like a field for a single callback: it is nil while it has no added listeners, else the function
// that they assigned, or a sum of functions. A field of type Event, in contrast, is never nil for them, and has Add and Remove.
//
//     Callbacks<PointerEvent*> OnDrag;         view.onDrag = view.onDrag + f
template <class... A>
class Callbacks : public Event<A...> {
public:
    using Event<A...>::Event;
    using Event<A...>::operator=;
};

template <class... A> struct detail::IsList<Event<A...>> : std::true_type {
    using Element = StoredListener;
    static std::vector<StoredListener>& In(Event<A...>& event) { return event.GetList().Stored; }
};
