#pragma once

#include <utility>

// Runs a step on every way out of a scope.
template <class Step>
class ScopeGuard {
public:
    explicit ScopeGuard(Step step) : step_(std::move(step)) {}
    ~ScopeGuard() { step_(); }
    ScopeGuard(const ScopeGuard&) = delete;
    ScopeGuard& operator=(const ScopeGuard&) = delete;

private:
    Step step_;
};
