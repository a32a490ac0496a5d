// Code pages, languages and locales.
#pragma once

#include <windef.h>
