#pragma once

#include <vector>

#include "model/item_reference.h"

class XmlNodeRecord;

// The "condition" elements of a constraint or an action; those that are no condition are left out.
// `mayBeHidden`: whether their "hidden" attribute counts. `valuesHaveBlanks` as for parseCondition.
ItemReferences readDescribedConditions(const ItemTable& table, const XmlNodeRecord& owner,
                                       bool mayBeHidden, bool valuesHaveBlanks);
