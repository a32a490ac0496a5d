/*
 * Stores a job's collected settings under the job's key and, for some documents, also under that
 * key with "_ui" added. clearTemporaryData empties both places, storeTemporaryData fills them from
 * the collected data, and the reading methods look only under the "_ui" key.
 */
#include "entry/document/personal_data_storage.h"

#include <algorithm>

#include "foundation/capabilities/feature_values.h"

// storage_ is built from owner_, so owner_ must stay declared before it.
JobPersonalData::JobPersonalData(const PrinterEnvironment& environment, Encrypt* translator,
                                 std::u16string jobKey, CapsDBIF* capsDB)
    : owner_(makeJobCodeOwner(environment, translator)),
      storage_(owner_),
      jobKey_(std::move(jobKey)),
      capsDB_(capsDB) {}

void JobPersonalData::clearTemporaryData() {
    storage_.deleteTemporaryData(jobKey_);
    storage_.deletePopupResult(jobKey_);
    storage_.deleteTemporaryData(uiKey());
}

// The answer is recorded in either case. Without one, the collected data are dropped unsaved, and
// true is returned.
bool JobPersonalData::storeTemporaryData(bool answered) {
    storage_.setPopupResult(jobKey_, answered);
    bool stored = true;
    Bytes settings;
    if (answered && transfer_.serialize(capsDB_, settings)) {
        stored = storage_.setTemporaryData(jobKey_, settings);
        // Spooled documents carry their settings; of others the end of the job asks here.
        if (getItemCurrentValueString(capsDB_, u"emfspool") != u"on")
            stored = storage_.setTemporaryData(uiKey(), settings);
    }
    transfer_.release();
    return stored;
}

bool JobPersonalData::readJobSettings(Bytes& stream) {
    return storage_.getTemporaryData(uiKey(), stream);
}

bool JobPersonalData::readUiTemporaryData(const WCHAR* name, StreamBuffer* output) try {
    Bytes stream;
    if (!name || !output || !readJobSettings(stream))
        return false;
    // The buffer must get its size first, because the copy writes through a bare pointer.
    output->resize(static_cast<DWORD>(stream.size()));
    std::ranges::copy(stream, output->data());
    return true;
} catch (const std::exception&) {
    return false;
}
