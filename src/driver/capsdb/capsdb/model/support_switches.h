#pragma once

#include <string>

class ItemTable;
class PsdReader;

// Adds "supportduplex", "supportcollate" and "supportstaple": whether the model offers the feature
// with what is installed now. A switch that the description declares stays.
void addSupportSwitches(ItemTable& table, const PsdReader& model, const std::u16string& modelName,
                        bool collatesAnyway);
