#undef NDEBUG // a release build must not hand out addresses near 0 either

#include <zen/memory.h>

#include <cassert>
#include <cstdlib>

#ifdef ZENTOR_SANITIZE
#include <sanitizer/lsan_interface.h>
#endif

constinit ZenMemoryManager* ZenGlobalMemoryManager = nullptr; // static initialisers may come before this file's

namespace {

constexpr unsigned int kFirstChunk = 4096;
constexpr unsigned int kLargestChunk = 1u << 31;

char* newChunk(unsigned int size)
{
#ifdef ZENTOR_SANITIZE
    const __lsan::ScopedDisabler neverLost; // the leak check does not follow the free lists through released blocks
#endif
    return static_cast<char*>(std::malloc(size));
}

} // namespace

// Never destroyed: static finalisers still release blocks.
ZenMemoryManager* ZenMakeMemoryManager()
{
    return ZenGlobalMemoryManager = new ZenMemoryManager;
}

ZenMemoryManager::ZenMemoryManager() :
    m_current(newChunk(kFirstChunk)), m_end(m_current ? m_current + kFirstChunk : nullptr), m_chunkSize(kFirstChunk)
{
}

void* ZenMemoryManager::carve(unsigned int size)
{
    char* location = m_current;
    assert(location);
    const auto left = static_cast<unsigned int>(m_end - m_current);
    if (left < size) {
        if (left) {
            assert(!(left % ZEN_MLK_ALIGNMENT));
            release(location, left);
        }
        m_current = m_end; // should the system refuse, this chunk is used up all the same
        if (m_chunkSize < kLargestChunk)
            m_chunkSize *= 2;
        location = newChunk(m_chunkSize);
        if (!location)
            return nullptr;
        m_end = location + m_chunkSize;
    }
    m_current = location + size;
    return location;
}

void* ZenMemoryManager::allocLarge(unsigned int size)
{
    return std::malloc(size);
}

void ZenMemoryManager::releaseLarge(void* block)
{
    std::free(block);
}
