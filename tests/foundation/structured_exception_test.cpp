/*
 * Calls the installed translator directly with a hand-made exception record, so no real fault is
 * raised, and checks the type, text and address of what it throws.
 */
#include "foundation/system/structured_exception.h"

#include <gtest/gtest.h>

namespace {

template <class Exception>
void expectTranslation(DWORD code, const char* text) {
    int place = 0;
    EXCEPTION_RECORD record{};
    record.ExceptionAddress = &place;
    EXCEPTION_POINTERS information{&record, nullptr};
    // Installing hands back the former translator, and putting that one back hands over the
    // translator under test, so the thread's setting is already restored when the exception flies.
    const _se_translator_function previous = installSeTranslator();
    const _se_translator_function translator = _set_se_translator(previous);
    try {
        translator(code, &information);
        FAIL();
    } catch (const Exception& exception) {
        EXPECT_STREQ(exception.what(), text);
        EXPECT_EQ(exception.address(), &place);
    }
}

TEST(StructuredException, FaultsBecomeExceptions) {
    expectTranslation<access_violation>(EXCEPTION_ACCESS_VIOLATION, "access violation");
    expectTranslation<divide_by_zero>(EXCEPTION_INT_DIVIDE_BY_ZERO, "divide by zero");
    expectTranslation<divide_by_zero>(EXCEPTION_FLT_DIVIDE_BY_ZERO, "divide by zero");
    expectTranslation<structured_exception>(EXCEPTION_PRIV_INSTRUCTION,
                                            "unspecified Structured Exception0xc0000096\n");
}

}  // namespace
