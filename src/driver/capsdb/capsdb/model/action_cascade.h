#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "foundation/system/scope_guard.h"

// What the filters of one table set off in one another while a change is made. A description may
// let them do so without end; here it ends.
class ActionCascade {
public:
    // Chains that are under way: what is set meanwhile was set by an action.
    class Step {
    public:
        explicit Step(ActionCascade& cascade) : cascade_(cascade) { ++cascade_.depth_; }
        ~Step() {
            if (--cascade_.depth_ == 0)
                cascade_.chains_ = 0;
        }
        Step(const Step&) = delete;
        Step& operator=(const Step&) = delete;

    private:
        ActionCascade& cascade_;
    };

    bool isUnderWay() const { return depth_ > 0; }
    // False when the change has started so many chains that it can only be going round in them.
    bool startChains() { return ++chains_ <= maxChains; }

    // An action changed a value that others may depend on: the table is evaluated before the next
    // action looks at it, and not at all when none does.
    void markOutdated() { outdated_ = true; }
    bool isOutdated() const { return outdated_; }

    // Calls `evaluateOnce` until no correction, and no chain that one started, changes anything.
    // Chains wait until all items know the values that started them.
    template <class EvaluateOnce>
    void evaluate(EvaluateOnce evaluateOnce) {
        if (evaluating_)
            return;
        const Step step(*this);
        for (int round = 0; round < maxRounds; ++round) {
            {
                evaluating_ = true;
                outdated_ = false;
                waitingChains_.clear();
                const ScopeGuard evaluated([this] { evaluating_ = false; });
                evaluateOnce();
            }
            for (const auto& start : std::exchange(waitingChains_, {}))
                start();
            if (!outdated_)
                break;
        }
        outdated_ = false;
    }
    bool isEvaluating() const { return evaluating_; }
    void startLater(std::function<void()> chains) { waitingChains_.push_back(std::move(chains)); }

private:
    // Each nests within the one that started it, so this also bounds the stack.
    static constexpr int maxChains = 256;
    // Corrections that contradict one another would go on for ever.
    static constexpr int maxRounds = 16;

    int depth_ = 0;
    int chains_ = 0;
    bool evaluating_ = false;
    bool outdated_ = false;
    std::vector<std::function<void()>> waitingChains_;
};
