#include "entry/suppress_job_separate.h"

// Nothing is kept so far.

std::unique_ptr<UserRegistoryStorage> createUserRegistoryStorage(const PrinterEnvironment&) {
    return nullptr;
}

bool isSuppressJobSeparateApplication(UserRegistoryStorage*) {
    return false;
}

void applySuppressJobSeparateSettings(UserRegistoryStorage*, MetaDataIF*) {}

void initializeSuppressJobSeparate(const PrinterEnvironment&, MetaDataIF*) {}

void saveSuppressJobSeparate(const PrinterEnvironment&, MetaDataIF*) {}
