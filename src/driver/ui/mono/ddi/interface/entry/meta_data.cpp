#include "entry/meta_data.h"

#include "foundation/system/checked_allocation.h"

MetaData::MetaData(const DriverCall& call)
    : context_(&call.context()),
      factory_(DatabaseFactory::create(call.environment(), context_, &call.capsDB())) {
    if (!factory_)
        throw BadAllocation("DatabaseFactory.");
}
