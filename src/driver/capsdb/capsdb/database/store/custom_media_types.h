#pragma once

class DataAccessAdapter;
class ItemTable;

// Offers the custom media types that the host keeps for the printer. False when it keeps none.
bool loadCustomMediaTypes(const DataAccessAdapter& data, ItemTable& table);
