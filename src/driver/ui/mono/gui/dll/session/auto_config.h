#pragma once

#include <functional>

class MetaDataIF;
struct GuiObjects_S;

// Shows the dialog in which the device tells its options, where the settings want that. `applied`
// runs when the answers were taken over.
void runAutoConfig(MetaDataIF* settings, const GuiObjects_S& session,
                   const std::function<void()>& applied);
