#include <winbase.h>

#include <limits>

int MulDiv(int number, int numerator, int denominator) {
    if (denominator == 0)
        return -1;
    const LONGLONG product = static_cast<LONGLONG>(number) * numerator;
    const LONGLONG divisor = denominator;
    const LONGLONG half = (divisor < 0 ? -divisor : divisor) / 2;
    const LONGLONG result = (product + (product < 0 ? -half : half)) / divisor;
    const bool fits =
        result >= std::numeric_limits<int>::min() && result <= std::numeric_limits<int>::max();
    return fits ? static_cast<int>(result) : -1;
}
