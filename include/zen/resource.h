#pragma once

#include <zen/counted.h>
#include <zen/text.h>

class ZenCanvas;
class ZenDirector;

// Base of the director's drawing resources: colours, fonts, patterns, makeups and the like. Each describes itself
// without a window system and is realised when a canvas first needs it. All 2D windows and bitmaps of a director share
// one realisation; a 3D window has its own.
class ZenResource : public ZenCounted {
public:
    ZenResource(ZenDirector* director, const char* name); // the name is copied; null for none
    ~ZenResource() override;

    virtual void setName(const char* name);
    virtual void* internal(const ZenCanvas* canvas) const = 0; // the window system's handle; made on first demand

    ZenDirector* director() const { return m_director; } // null for a makeup that has outlived the director
    const char* name() const { return m_name; }

    unsigned long hasInternal(const ZenCanvas* canvas) const;
    void add(const ZenCanvas* canvas, void* handle); // called by whoever realises the resource; the first handle stays

protected:
    void leaveDirector() { m_director = nullptr; }

    struct Realisation {
        const ZenCanvas* canvas;
        void* handle;
        unsigned long clip; // of a graphics context: the number of its present clip
        Realisation* next;
    };

    // The handle for a canvas. When there is none yet, `realise` gets the canvas that is to make and keep it.
    template<class Realise>
    void* handle(const ZenCanvas* canvas, Realise realise) const
    {
        const ZenCanvas* key = keyOf(canvas);
        if (!realisation(key))
            realise(const_cast<ZenCanvas*>(key));
        const Realisation* made = realisation(key);
        return made ? made->handle : nullptr;
    }

    static const ZenCanvas* keyOf(const ZenCanvas* canvas); // the canvas that realisations are filed under
    Realisation* realisation(const ZenCanvas* key) const;   // null when there is none
    Realisation* firstRealisation() const { return m_realisations; }
    void* takeRealisation(const ZenCanvas* key); // removed, to be freed; null when there is none

private:
    ZenDirector* m_director;
    ZenText m_name;
    Realisation* m_realisations = nullptr;
};
