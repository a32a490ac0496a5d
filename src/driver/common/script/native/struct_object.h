#pragma once

#include <optional>

#include "script/native/struct.h"

namespace Native {

// The fields of one structure, over some memory. What can't be found (a name, an index from 1 on, a
// field of the kind, or the bytes) reads as nothing and isn't written.
class StructObject {
public:
    StructObject() = default;
    StructObject(std::shared_ptr<const StructLayout> layout, Memory memory)
        : layout_(std::move(layout)), memory_(std::move(memory)) {}

    Memory memory() const { return memory_; }

    std::int32_t getNumber(const std::string& name, WORD index) const;
    std::string getString(const std::string& name, WORD index) const;
    Pointer getPointer(const std::string& name, WORD index) const;
    // Views the bytes of this object.
    StructObject getStruct(const std::string& name, WORD index) const;

    void setNumber(const std::string& name, WORD index, std::int32_t value);
    // Into a pointer goes the address of a copy, which lives as long as this object.
    void setString(const std::string& name, WORD index, const std::string& text);
    void setPointer(const std::string& name, WORD index, const Pointer& pointer);
    void setStruct(const std::string& name, WORD index, const StructObject& object);

private:
    struct Element {
        const FieldLayout* field;
        std::uint32_t offset;
        // From the element to the field's end.
        std::span<BYTE> bytes;

        bool is(FieldKind kind) const { return field->kind == kind; }
        bool isNumber() const { return field->kind < FieldKind::Ptr; }
        std::span<BYTE> own() const { return bytes.first(field->elementSize); }
    };
    std::optional<Element> find(const std::string& name, WORD index) const;

    std::shared_ptr<const StructLayout> layout_ = std::make_shared<StructLayout>();
    Memory memory_;
    std::vector<ScriptBlock> texts_;
};

}  // namespace Native
