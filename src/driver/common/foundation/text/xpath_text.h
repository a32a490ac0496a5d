#pragma once

#include <string>
#include <string_view>

// A text as a literal of an XPath expression.
std::u16string quoteXPathText(std::u16string_view text);
