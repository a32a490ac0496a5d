#pragma once

#include <windef.h>

#include <algorithm>

// The smallest rectangle that holds both; an empty one doesn't count.
inline RECT uniteBounds(const RECT& first, const RECT& second) {
    const auto isEmpty = [](const RECT& bounds) {
        return bounds.right <= bounds.left || bounds.bottom <= bounds.top;
    };
    if (isEmpty(first))
        return isEmpty(second) ? RECT{} : second;
    if (isEmpty(second))
        return first;
    return {std::min(first.left, second.left), std::min(first.top, second.top),
            std::max(first.right, second.right), std::max(first.bottom, second.bottom)};
}
