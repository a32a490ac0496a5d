#include "script/native/struct.h"

#include <algorithm>
#include <limits>

#include "foundation/system/checked_allocation.h"
#include "script/native/struct_object.h"

namespace Native {
namespace {

constexpr std::uint32_t sizeOf(FieldKind kind) {
    return kind == FieldKind::Byte ? 1 : kind == FieldKind::Word ? 2 : 4;
}

// Positions are counted in 64 bits: a script can ask for more than there is.
std::uint64_t roundUp(std::uint64_t offset, std::uint64_t unit) {
    return (offset + unit - 1) / unit * unit;
}

}  // namespace

void Struct::add(const std::string& name, FieldKind kind, WORD count, std::uint32_t pointeeSize) {
    const std::uint32_t size = sizeOf(kind);
    addField(name, {0, size, count, kind, pointeeSize, nullptr}, static_cast<WORD>(size));
}

void Struct::addStruct(const std::string& name, const Struct& nested, WORD count) {
    addField(name, {0, nested.size(), count, FieldKind::Struct, 0, nested.layout_}, nested.unit_);
}

void Struct::addField(const std::string& name, FieldLayout field, WORD unit) {
    pending_.push_back({name, std::move(field)});
    unit_ = std::max(unit_, unit);
}

void Struct::pack() {
    auto layout = std::make_shared<StructLayout>();
    std::uint64_t offset = 0;
    for (Field& field : pending_) {
        const std::uint64_t next = roundUp(offset, unit_);
        if (field.layout.elementSize > next - offset)
            offset = next;
        field.layout.offset = static_cast<std::uint32_t>(offset);
        offset += std::uint64_t(field.layout.elementSize) * field.layout.count;
        if (offset > std::numeric_limits<std::int32_t>::max())
            throw BadAllocation("Native::Struct.");
        layout->fields.emplace(std::move(field.name), std::move(field.layout));
    }
    layout->size = static_cast<std::uint32_t>(roundUp(offset, unit_));
    layout_ = std::move(layout);
    pending_.clear();
}

void Struct::packWithUnit(WORD unit) {
    unit_ = std::max<WORD>(unit, 1);
    pack();
}

StructObject Struct::instance() const {
    return {layout_, Memory(layout_->size)};
}

StructObject Struct::assign(const Memory& memory) const {
    return {layout_, memory};
}

StructObject Struct::assignElement(const Memory& memory, WORD index) const {
    return {layout_, Memory(memory.dataAddress() + (index - 1u) * size(), size())};
}

}  // namespace Native
