#pragma once

#include <cstddef>
#include <new>

#ifdef ZENTOR_SANITIZE // set by the build of a library that runs under the address sanitizer
#include <sanitizer/asan_interface.h>
#endif

// Every block of the pool starts at a multiple of this.
#define ZEN_MLK_ALIGNMENT 8

// The process-wide pool behind the library's small, frequent objects. Blocks carry no header: whoever releases a block
// says its size again. Requests above 64 bytes go to the system.
class ZenMemoryManager {
public:
    ZenMemoryManager();
    ZenMemoryManager(const ZenMemoryManager&) = delete; // both would hand out the same blocks
    ZenMemoryManager& operator=(const ZenMemoryManager&) = delete;

    void* alloc(unsigned int size);               // 1 byte or more; null when the system has no more memory
    void release(void* block, unsigned int size); // the size given to alloc(); a null block is ignored

private:
    static constexpr unsigned int kLargestBlock = 64;
    static constexpr unsigned int kClasses = kLargestBlock / ZEN_MLK_ALIGNMENT;

    struct FreeBlock {
        FreeBlock* next;
    };

    // 0 is the class of the smallest blocks; from kClasses on, the system serves the request.
    static constexpr unsigned int classOf(unsigned int size) { return (size - 1) / ZEN_MLK_ALIGNMENT; }
    static constexpr unsigned int blockSize(unsigned int sizeClass) { return (sizeClass + 1) * ZEN_MLK_ALIGNMENT; }
    void* carve(unsigned int size); // a block of this size that was never handed out before

    // Not inline: where the compiler sees malloc() behind a `new`, it takes the `delete` of that class for a mismatch.
    static void* allocLarge(unsigned int size);
    static void releaseLarge(void* block);

    // Under the sanitizer, whoever touches a sealed block is reported.
    static void seal(void* block, unsigned int sizeClass);
    static void unseal(void* block, unsigned int sizeClass);

    FreeBlock* m_free[kClasses] = {}; // the block released last comes first
    char* m_current;
    char* m_end;
    unsigned int m_chunkSize;
};

inline void* ZenMemoryManager::alloc(unsigned int size)
{
    const unsigned int sizeClass = classOf(size);
    if (sizeClass >= kClasses)
        return allocLarge(size);
    FreeBlock* block = m_free[sizeClass];
    if (!block)
        return carve(blockSize(sizeClass));
    unseal(block, sizeClass);
    m_free[sizeClass] = block->next;
    return block;
}

inline void ZenMemoryManager::release(void* block, unsigned int size)
{
    const unsigned int sizeClass = classOf(size);
    if (sizeClass >= kClasses)
        return releaseLarge(block);
    if (!block)
        return;
    m_free[sizeClass] = new (block) FreeBlock{m_free[sizeClass]};
    seal(block, sizeClass);
}

#ifdef ZENTOR_SANITIZE
inline void ZenMemoryManager::seal(void* block, unsigned int sizeClass)
{
    __asan_poison_memory_region(block, blockSize(sizeClass));
}
inline void ZenMemoryManager::unseal(void* block, unsigned int sizeClass)
{
    __asan_unpoison_memory_region(block, blockSize(sizeClass));
}
#else
inline void ZenMemoryManager::seal(void*, unsigned int) {}
inline void ZenMemoryManager::unseal(void*, unsigned int) {}
#endif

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
};
