#pragma once

// Something under way that routines can wait for, in scripts with Yield(operation): a scene load, a pack read, a web request.
class Operation {
public:
    virtual ~Operation() = default;
    virtual bool IsDone() const = 0;
    virtual float Progress() const = 0;  // 0..1, never falls
};
