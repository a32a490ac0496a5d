#pragma once

#include <json/json.h>

#include "description_archive_files.h"

// The papers' sizes in every unit that the driver asks for, a document for each table of papers.
ArchiveEntries makePaperTables(const Json::Value& sizes);
