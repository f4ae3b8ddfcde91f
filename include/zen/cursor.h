#pragma once

#include <zen/resource.h>

// Named like the shapes of the standard cursor font, or "default".
class ZenCursor : public ZenResource {
public:
    using ZenResource::ZenResource;
    ~ZenCursor() override;

    void* internal(const ZenCanvas* canvas) const override;
    unsigned long remove(const ZenCanvas* canvas);
};
