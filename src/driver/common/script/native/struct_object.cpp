#include "script/native/struct_object.h"

#include <algorithm>

#include "script/native/little_endian.h"

namespace Native {

std::optional<StructObject::Element> StructObject::find(const std::string& name, WORD index) const {
    const auto found = layout_->fields.find(name);
    if (found == layout_->fields.end())
        return std::nullopt;
    const FieldLayout& field = found->second;
    if (index == 0 || index > field.count)
        return std::nullopt;
    const std::uint32_t before = (index - 1u) * field.elementSize;
    const Element element{
        &field, field.offset + before,
        memory_.bytesAt(field.offset + before, field.count * field.elementSize - before)};
    if (element.bytes.empty() || element.bytes.size() < field.elementSize)
        return std::nullopt;
    return element;
}

std::int32_t StructObject::getNumber(const std::string& name, WORD index) const {
    const auto element = find(name, index);
    return element && element->isNumber()
               ? static_cast<std::int32_t>(readLittleEndian(element->own()))
               : 0;
}

void StructObject::setNumber(const std::string& name, WORD index, std::int32_t value) {
    const auto element = find(name, index);
    if (element && element->isNumber())
        writeLittleEndian(element->own(), static_cast<std::uint32_t>(value));
}

std::string StructObject::getString(const std::string& name, WORD index) const {
    const auto element = find(name, index);
    if (element && element->is(FieldKind::Byte))
        return {element->bytes.begin(), std::ranges::find(element->bytes, 0)};
    if (element && element->is(FieldKind::Ptr))
        return scriptTextAt(readLittleEndian(element->own()));
    return {};
}

void StructObject::setString(const std::string& name, WORD index, const std::string& text) {
    const auto element = find(name, index);
    if (element && element->is(FieldKind::Byte)) {
        const std::size_t length = std::min(text.size(), element->bytes.size() - 1);
        std::copy_n(text.begin(), length, element->bytes.begin());
        element->bytes[length] = 0;
    } else if (element && element->is(FieldKind::Ptr)) {
        ScriptBlock copy = allocateScriptBlock(static_cast<std::uint32_t>(text.size() + 1));
        std::ranges::copy(text, copy.get());
        writeLittleEndian(element->own(), scriptAddress(copy));
        texts_.push_back(std::move(copy));
    }
}

Pointer StructObject::getPointer(const std::string& name, WORD index) const {
    const auto element = find(name, index);
    if (!element || !element->is(FieldKind::Ptr))
        return {};
    return {readLittleEndian(element->own()), element->field->pointeeSize};
}

void StructObject::setPointer(const std::string& name, WORD index, const Pointer& pointer) {
    const auto element = find(name, index);
    if (element && element->is(FieldKind::Ptr))
        writeLittleEndian(element->own(), pointer.address());
}

StructObject StructObject::getStruct(const std::string& name, WORD index) const {
    const auto element = find(name, index);
    if (!element || !element->is(FieldKind::Struct))
        return {};
    return {element->field->nested,
            Memory(memory_.dataAddress() + element->offset, element->field->elementSize)};
}

void StructObject::setStruct(const std::string& name, WORD index, const StructObject& object) {
    const auto element = find(name, index);
    if (!element || !element->is(FieldKind::Struct))
        return;
    const std::span<BYTE> source = object.memory_.bytesAt(0, element->field->elementSize);
    // The source may lie in the same structure.
    const Bytes copy(source.begin(), source.end());
    std::ranges::copy(copy, element->bytes.begin());
}

}  // namespace Native
