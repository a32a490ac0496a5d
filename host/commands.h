// The commands. main.cpp lists them with their usage.
#pragma once

#include "arguments.h"

void changeSettings(Arguments& arguments);
void install(Arguments& arguments);
void items(Arguments& arguments);
void listPrinters(Arguments& arguments);
void removePrinter(Arguments& arguments);
void updatePrinter(Arguments& arguments);
void showCapabilities(Arguments& arguments);
void showTicket(Arguments& arguments);
void showPreferences(Arguments& arguments);
void showProperties(Arguments& arguments);
