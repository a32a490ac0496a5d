/*
 * Sets the program path, calls DllMain as a process attach and then offers the communication
 * module, all before a test's body runs, while the destructor removes the exports and the path
 * again, since they are platform state that would outlive the fixture.
 */
#pragma once

#include <libloaderapi.h>
#include <platform/control.h>

#include "database/interface/caps_database.h"
#include "description_fixture.h"
#include "support/scripted_device.h"

MODULE_EXPORT BOOL WINAPI DllMain(HINSTANCE module, DWORD reason, LPVOID);

// This program in the place of the database module, with a scripted printer behind it.
class DeviceTest : public DescriptionTest {
protected:
    DeviceTest() {
        platform::setProgramPath(u"C:\\driver\\lumbexcd.dll");
        DllMain(GetModuleHandleW(nullptr), DLL_PROCESS_ATTACH, nullptr);
        device.offerCommunicationModule(u"C:\\driver\\lumbexcb.dll");
    }
    ~DeviceTest() override {
        platform::setModuleExports(u"C:\\driver\\lumbexcb.dll", {});
        platform::setModuleExports(u"QelApi.dll", {});
        platform::setProgramPath(u"");
    }

    ScriptedDevice device;
};
