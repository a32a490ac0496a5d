#pragma once

// What the filters of one table set off in one another while a change is made. A description may
// let them do so without end; here it ends.
class ActionCascade {
public:
    // A part of the change that may set off more. The outermost one is the change itself.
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

    class Correction {
    public:
        explicit Correction(ActionCascade& cascade) : cascade_(cascade) {
            cascade_.correcting_ = true;
        }
        ~Correction() { cascade_.correcting_ = false; }
        Correction(const Correction&) = delete;
        Correction& operator=(const Correction&) = delete;

    private:
        ActionCascade& cascade_;
    };

    // Whether what happens now was set off by an action or an evaluation.
    bool isUnderWay() const { return depth_ > 0; }
    // False when the change has started so many chains that it can only be going round in them.
    bool startChains() { return ++chains_ <= maxChains; }
    // The evaluation that a correction sets off makes no corrections.
    bool isCorrecting() const { return correcting_; }

private:
    // Each nests within the one that started it, so this also bounds the stack.
    static constexpr int maxChains = 256;

    int depth_ = 0;
    int chains_ = 0;
    bool correcting_ = false;
};
