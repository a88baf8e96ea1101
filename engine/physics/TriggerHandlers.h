#pragma once

class Collider;

// Interfaces for components that are to be told what happens at triggers.
//
// A trigger notices another collider, which may be a trigger, too, when they overlap and one of them has a Rigidbody
// (Collider::Body) that the other doesn't share. All enabled handlers on the object with the Rigidbody and on that of the
// trigger are called, each with the other collider. When a collider is disabled or destroyed, OnTriggerExit isn't called: what
// overlapped it is forgotten.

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
    // Called in every physics step after the one with OnTriggerEnter, as long as the colliders overlap, also while nothing moves.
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
