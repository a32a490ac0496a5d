// Values that the driver keeps outside the DEVMODE are encoded with its own key.
#pragma once

#include "services/job_codes/encrypt.h"

// An empty value stays empty. Both fail without the job-code module and leave the output alone.
bool encodeStoredBytes(Encrypt& translator, const Bytes& plain, Bytes& stored);
bool decodeStoredBytes(Encrypt& translator, const Bytes& stored, Bytes& plain);
