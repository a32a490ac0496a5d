// Buffers whose blocks cross from one module to another: each carries the functions that make and
// free its block. The order of the fields is part of the modules' contract.
#pragma once

#include <windef.h>

#include <stdexcept>
#include <string_view>

template <class T>
class ByteBuffer {
public:
    using Allocate = T* (*)(DWORD count);
    using Free = void (*)(T* block);

    ByteBuffer(Allocate allocate, Free free) : allocate_(allocate), free_(free) {}
    virtual ~ByteBuffer() { release(); }
    ByteBuffer(const ByteBuffer&) = delete;
    ByteBuffer& operator=(const ByteBuffer& other) {
        if (this != &other) {
            reserve(other.size_);
            for (DWORD i = 0; i < other.size_; ++i)
                data_[i] = other.data_[i];
            size_ = other.size_;
        }
        return *this;
    }

    // Room for one element more than asked for.
    void reserve(DWORD count) {
        const DWORD needed = count + 1;
        if (capacity_ >= needed)
            return;
        T* block = allocate_(needed);
        if (!block)
            throw std::runtime_error("bad_alloc");
        for (DWORD i = 0; i < size_; ++i)
            block[i] = data_[i];
        if (capacity_ != 0)
            free_(data_);
        data_ = block;
        capacity_ = needed;
    }
    void resize(DWORD count) {
        reserve(count);
        size_ = count;
    }
    void release() {
        if (data_)
            free_(data_);
        data_ = nullptr;
        size_ = 0;
        capacity_ = 0;
    }

    T* data() { return data_; }
    const T* data() const { return data_; }
    DWORD size() const { return size_; }
    DWORD capacity() const { return capacity_; }

private:
    T* data_ = nullptr;
    DWORD size_ = 0;
    DWORD capacity_ = 0;
    Allocate allocate_;
    Free free_;
};

using StreamBuffer = ByteBuffer<BYTE>;

// A text that always has its terminating zero.
class WideStreamBuffer {
public:
    WideStreamBuffer();
    virtual ~WideStreamBuffer() = default;

    void assign(std::u16string_view text);
    void clear();
    bool empty() const { return buffer_.size() <= 1; }
    const WCHAR* data() const { return buffer_.data(); }
    DWORD size() const { return buffer_.size(); }
    DWORD capacity() const { return buffer_.capacity(); }

private:
    ByteBuffer<WCHAR> buffer_;
};
