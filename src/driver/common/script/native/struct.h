#pragma once

#include <map>
#include <vector>

#include "script/native/memory.h"

namespace Native {

enum class FieldKind { Byte, Word, Dword, Int, Ptr, Struct };

struct StructLayout;

struct FieldLayout {
    std::uint32_t offset;
    std::uint32_t elementSize;
    WORD count;
    FieldKind kind;
    std::uint32_t pointeeSize;
    std::shared_ptr<const StructLayout> nested;
};

// Where the fields of a structure lie. Never changes once it is made, so objects keep theirs.
struct StructLayout {
    std::uint32_t size = 0;
    std::map<std::string, FieldLayout, std::less<>> fields;
};

class StructObject;

// A structure that a script describes field by field and then lays out. An element that doesn't fit
// in the rest of the current unit begins the next one.
class Struct {
public:
    void add(const std::string& name, FieldKind kind, WORD count = 1,
             std::uint32_t pointeeSize = 0);
    void addStruct(const std::string& name, const Struct& nested, WORD count = 1);
    // Lays out what was added since the last time.
    void pack();
    void packWithUnit(WORD unit);

    std::uint32_t size() const { return layout_->size; }
    WORD byte_boundary() const { return unit_; }
    StructObject instance() const;
    StructObject assign(const Memory& memory) const;
    // The element of an array of structures, counted from 1.
    StructObject assignElement(const Memory& memory, WORD index) const;

private:
    struct Field {
        std::string name;
        FieldLayout layout;
    };
    void addField(const std::string& name, FieldLayout field, WORD unit);

    WORD unit_ = 1;
    std::vector<Field> pending_;
    std::shared_ptr<const StructLayout> layout_ = std::make_shared<StructLayout>();
};

}  // namespace Native
