#pragma once

#include <cstddef>

// Every block of the pool starts at a multiple of this.
#define ZEN_MLK_ALIGNMENT 8

// The process-wide pool behind the library's small, frequent objects. Blocks carry no header, so whoever
// releases one says its size again. Requests above 64 bytes go to the system.
class ZenMemoryManager {
public:
    ZenMemoryManager();

    void* alloc(unsigned int size);               // 1 byte or more; null when the system has no more memory
    void release(void* block, unsigned int size); // the size given to alloc(); a null block is ignored

private:
    static constexpr unsigned int kLargestBlock = 64;
    static constexpr unsigned int kClasses = kLargestBlock / ZEN_MLK_ALIGNMENT;

    struct FreeBlock {
        FreeBlock* next;
    };

    static constexpr unsigned int sizeClass(unsigned int size) { return (size - 1) / ZEN_MLK_ALIGNMENT; }
    void* carve(unsigned int sizeClass); // a block that was never handed out before

    FreeBlock* m_free[kClasses] = {};
    char* m_current;
    char* m_end;
    unsigned int m_chunkSize;
};

extern ZenMemoryManager* ZenGlobalMemoryManager; // null until the first call of ZenGetMemoryManager()

ZenMemoryManager* ZenMakeMemoryManager();

inline ZenMemoryManager* ZenGetMemoryManager()
{
    return ZenGlobalMemoryManager ? ZenGlobalMemoryManager : ZenMakeMemoryManager();
}

// Base of the classes whose objects live in the pool. `new` yields null when there is no memory.
class ZenPooled {
public:
    static void* operator new(std::size_t size) noexcept
    {
        return ZenGetMemoryManager()->alloc(static_cast<unsigned int>(size));
    }
    static void operator delete(void* block, std::size_t size)
    {
        ZenGetMemoryManager()->release(block, static_cast<unsigned int>(size));
    }
    static void* operator new(std::size_t, void* place) noexcept { return place; }
};
