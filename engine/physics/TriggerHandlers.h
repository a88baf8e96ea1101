#pragma once

class Collider;

// Interfaces for components that are to be told what happens at triggers.
//
// A trigger and another collider, which may be a trigger too, meet when one of them has a body. All enabled handlers on
// the object with the body and on that of the trigger are called, each with the other collider. When a collider is
// disabled or destroyed, no OnTriggerExit comes: what overlapped it is forgotten.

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
    // Called in every physics step after the one with OnTriggerEnter, also while nothing moves.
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
