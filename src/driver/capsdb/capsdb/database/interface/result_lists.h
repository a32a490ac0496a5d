// The answers of the database as plain blocks that cross to the host. Each is freed with
// CDB_ReleaseList, with everything below it.
#pragma once

#include "database/interface/cdb.h"
#include "model/item_detail.h"

CDB_Name_S* makeNameList(const WideStrings& names);
CDB_DataItem_S* makeDataItemList(const std::vector<DataItem>& items);
// Both answer null for a description without a name: there is no such item.
CDB_Item_S* makeItemNode(const ItemDetail& detail);
CDB_ItemStaticInfo_S* makeItemStaticInfoNode(const ItemStaticInfo& info);
