#pragma once

#include <memory>

#include "foundation/json/json_helper.h"
#include "foundation/system/basic_types.h"

// A settings stream, a compressed JSON object of item names and values, opened as a document.
// Changes reach the stream with commit() or with the object's end.
class StreamAccess {
public:
    // Null for a stream that can't be read. `stream` must outlive the object.
    static std::unique_ptr<StreamAccess> create(Bytes& stream);
    ~StreamAccess();
    StreamAccess(const StreamAccess&) = delete;
    StreamAccess& operator=(const StreamAccess&) = delete;

    std::u16string getValue(std::u16string_view name) const;
    bool setValue(std::u16string_view name, std::u16string_view value);
    // False when there is none.
    bool keys(WideStrings& names) const;
    void commit();

private:
    StreamAccess(Bytes& stream, std::unique_ptr<JsonHelper> document)
        : stream_(stream), document_(std::move(document)) {}

    Bytes& stream_;
    std::unique_ptr<JsonHelper> document_;  // none for a stream of the empty text
    bool modified_ = false;
};
