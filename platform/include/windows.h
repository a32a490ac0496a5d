// The platform's system services, one header an area.
#pragma once

#include <windef.h>
#include <winerror.h>
#include <winnt.h>

#include <debugapi.h>
#include <errhandlingapi.h>
#include <fileapi.h>
#include <libloaderapi.h>
#include <processthreadsapi.h>
#include <securitybaseapi.h>
#include <synchapi.h>
#include <sysinfoapi.h>
#include <timezoneapi.h>
#include <winbase.h>
#include <wingdi.h>
#include <winnls.h>
#include <winreg.h>
#include <winuser.h>
#include <winver.h>
