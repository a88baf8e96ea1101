#pragma once

class Collider;

// For components, as second bases: what happens at triggers.
//
// A trigger and another collider, which may be a trigger too, meet when one of them has a body. All enabled handlers on the
// object with the body and on that of the trigger are told, each with the other collider. Nobody leaves when a collider is
// switched off or destroyed: what overlapped it is forgotten.

class TriggerEnterHandler {
public:
    static constexpr const char* Hook = "OnTriggerEnter";
    virtual void OnTriggerEnter(Collider& other) = 0;

protected:
    virtual ~TriggerEnterHandler() = default;
};

class TriggerStayHandler {
public:
    static constexpr const char* Hook = "OnTriggerStay";
    // In every physics step after the one that entered, also while nothing moves.
    virtual void OnTriggerStay(Collider& other) = 0;

protected:
    virtual ~TriggerStayHandler() = default;
};

class TriggerExitHandler {
public:
    static constexpr const char* Hook = "OnTriggerExit";
    virtual void OnTriggerExit(Collider& other) = 0;

protected:
    virtual ~TriggerExitHandler() = default;
};
