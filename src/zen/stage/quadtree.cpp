#include <zen/indexed_set.h>
#include <zen/report.h>

#include <climits>
#include <utility>
#include <vector>

unsigned int ZenDefaultQuadtreeMax = 40;

static int trustsCallers = 0;

void ZenSetOptimizeMode(int on)
{
    trustsCallers = on;
}

int ZenGetOptimizeMode()
{
    return trustsCallers;
}

bool ZenQuadtree::Area::contains(long long px, long long py) const
{
    return x <= px && px <= x + w && y <= py && py <= y + h;
}

Zen2dRect ZenQuadtree::Area::toRect() const
{
    const auto inRange = [](long long edge) { return std::clamp<long long>(edge, INT_MIN, INT_MAX); };
    const long long left = inRange(x), top = inRange(y);
    return {static_cast<int>(left), static_cast<int>(top), static_cast<unsigned int>(inRange(x + w) - left),
            static_cast<unsigned int>(inRange(y + h) - top)};
}

ZenQuadtree::ZenQuadtree(unsigned int capacity, Zen2dRect* rect) : m_capacity(capacity)
{
    if (rect)
        m_area = {rect->x, rect->y, rect->w, rect->h};
    else
        m_area = {-100000, -100000, 200000, 200000};
}

ZenQuadtree::~ZenQuadtree()
{
    for (const ZenQuadtree* child : m_children)
        delete child;
}

Zen2dRect ZenQuadtree::rect() const
{
    return m_area.toRect();
}

ZenQuadtree::Quarter ZenQuadtree::quarterOf(const Zen2dRect& box) const
{
    const long long cx = m_area.x + m_area.w / 2, cy = m_area.y + m_area.h / 2;
    const bool right = box.x >= cx, left = box.x + static_cast<long long>(box.w) <= cx;
    const bool across = box.y < cy && cy < box.y + static_cast<long long>(box.h);
    if (isSmallest() || across || (!left && !right))
        return None;
    if (box.y < cy)
        return right ? RightTop : LeftTop;
    return right ? RightBottom : LeftBottom;
}

ZenQuadtree::Quarter ZenQuadtree::quarterOf(const Zen2dPoint& point) const
{
    if (isSmallest())
        return None;
    const bool left = point.x < m_area.x + m_area.w / 2;
    if (point.y < m_area.y + m_area.h / 2)
        return left ? LeftTop : RightTop;
    return left ? LeftBottom : RightBottom;
}

ZenQuadtree* ZenQuadtree::child(Quarter quarter)
{
    ZenQuadtree*& child = m_children[quarter];
    if (!child) {
        child = new ZenQuadtree;
        child->m_capacity = m_capacity;
        const auto [x, y, w, h] = m_area;
        const bool right = quarter == RightTop || quarter == RightBottom;
        const bool bottom = quarter == LeftBottom || quarter == RightBottom;
        child->m_area = {right ? x + w / 2 : x, bottom ? y + h / 2 : y, right ? w - w / 2 : w / 2,
                         bottom ? h - h / 2 : h / 2};
    }
    return child;
}

unsigned long ZenQuadtree::add(ZenActor* actor)
{
    const Zen2dRect box = actor->bbox2d(nullptr);
    if (!trustsCallers && insideP(actor)) {
        return static_cast<unsigned long>(ZenError("Quadtree::add: %s [%d %d %d %d] Already in quadtree\n",
                                                   actor->className(), box.x, box.y, static_cast<int>(box.w),
                                                   static_cast<int>(box.h)));
    }
    const long long right = box.x + static_cast<long long>(box.w), bottom = box.y + static_cast<long long>(box.h);
    if (m_split) {
        growTo(box.x, box.y);
        growTo(right, bottom);
    } else {
        const long long x = std::min<long long>(m_area.x, box.x), y = std::min<long long>(m_area.y, box.y);
        m_area = {x, y, std::max(m_area.x + m_area.w, right) - x, std::max(m_area.y + m_area.h, bottom) - y};
    }
    place(new ZenLink(actor), box);
    return 1;
}

void ZenQuadtree::place(ZenLink* link, const Zen2dRect& box)
{
    ZenQuadtree* node = this;
    for (;; node = node->child(node->quarterOf(box))) {
        ++node->m_count;
        if (!node->m_split || node->quarterOf(box) == None)
            break;
    }
    node->m_actors.append(link);
    if (!node->m_split && node->m_count >= node->m_capacity && !node->isSmallest())
        node->split();
}

void ZenQuadtree::split()
{
    m_split = true;
    m_actors.last = nullptr;
    for (ZenLink* link = std::exchange(m_actors.first, nullptr); link;) {
        ZenLink* const next = std::exchange(link->next, nullptr);
        const Zen2dRect box = static_cast<ZenActor*>(link->value)->bbox2d(nullptr);
        const Quarter quarter = quarterOf(box);
        if (quarter == None)
            m_actors.append(link);
        else
            child(quarter)->place(link, box);
        link = next;
    }
}

// The area doubles towards the point; what was the root becomes a quarter of it.
void ZenQuadtree::growTo(long long x, long long y)
{
    const bool toLeft = m_area.x >= x, upwards = m_area.y >= y;
    while (!m_area.contains(x, y)) {
        ZenQuadtree* const old = new ZenQuadtree;
        std::swap(old->m_children, m_children);
        std::swap(old->m_actors.first, m_actors.first);
        std::swap(old->m_actors.last, m_actors.last);
        old->m_count = m_count;
        old->m_split = m_split;
        old->m_capacity = m_capacity;
        old->m_area = m_area;

        if (toLeft)
            m_area.x -= m_area.w;
        if (upwards)
            m_area.y -= m_area.h;
        m_area.w *= 2;
        m_area.h *= 2;
        m_children[upwards ? (toLeft ? RightBottom : LeftBottom) : (toLeft ? RightTop : LeftTop)] = old;
    }
}

unsigned long ZenQuadtree::remove(ZenActor* actor)
{
    const Zen2dRect box = actor->bbox2d(nullptr);
    if (!trustsCallers && !insideP(actor)) {
        return static_cast<unsigned long>(ZenError("Quadtree::remove: Object %s [%d %d %d %d] not in quadtree \n",
                                                   actor->className(), box.x, box.y, static_cast<int>(box.w),
                                                   static_cast<int>(box.h)));
    }
    return take(actor, box);
}

bool ZenQuadtree::take(ZenActor* actor, const Zen2dRect& box)
{
    --m_count;
    const Quarter quarter = m_split ? quarterOf(box) : None;
    if (quarter == None)
        return m_actors.remove(actor);
    ZenQuadtree*& child = m_children[quarter];
    if (!child)
        return false;
    const bool taken = child->take(actor, box);
    if (!child->m_count) {
        delete std::exchange(child, nullptr);
        m_split = std::any_of(std::begin(m_children), std::end(m_children), [](const auto* left) { return left; });
    }
    return taken;
}

unsigned long ZenQuadtree::insideP(const ZenActor* actor) const
{
    const Zen2dRect box = actor->bbox2d(nullptr);
    const ZenQuadtree* node = this;
    while (node) {
        const Quarter quarter = node->m_split ? node->quarterOf(box) : None;
        if (quarter == None)
            return node->m_actors.find(actor) != nullptr;
        node = node->m_children[quarter];
    }
    return 0;
}

void ZenQuadtree::empty(unsigned long del)
{
    std::vector<ZenActor*> actors;
    if (del)
        collect(actors);
    m_actors.empty();
    for (ZenQuadtree*& child : m_children)
        delete std::exchange(child, nullptr);
    m_count = 0;
    m_split = false;
    for (const ZenActor* actor : actors)
        delete actor;
}

void ZenQuadtree::collect(std::vector<ZenActor*>& actors) const
{
    for (const ZenLink* link = m_actors.first; link; link = link->next)
        actors.push_back(static_cast<ZenActor*>(link->value));
    for (const ZenQuadtree* child : m_children)
        if (child)
            child->collect(actors);
}

template<class Test>
void ZenQuadtree::collect(std::vector<ZenActor*>& actors, const Zen2dRegion& region, const Test& test) const
{
    const Zen2dRect area = rect();
    if (region.contains(area))
        return collect(actors);
    if (!region.intersects(area))
        return;
    for (const ZenLink* link = m_actors.first; link; link = link->next) {
        const auto actor = static_cast<ZenActor*>(link->value);
        if (test(actor))
            actors.push_back(actor);
    }
    for (const ZenQuadtree* child : m_children)
        if (child)
            child->collect(actors, region, test);
}

void ZenQuadtree::apply(void (*function)(ZenActor*, void*), void* data) const
{
    std::vector<ZenActor*> actors;
    collect(actors);
    for (ZenActor* actor : actors)
        function(actor, data);
}

void ZenQuadtree::applyIntersect(const Zen2dRegion& region, const Zen2dRegion& clip, void (*function)(ZenActor*, void*),
                                 void* data, const Zen2dMatrix* matrix) const
{
    std::vector<ZenActor*> actors;
    collect(actors, region, [&](const ZenActor* actor) { return actor->intersects2d(clip, matrix); });
    for (ZenActor* actor : actors)
        function(actor, data);
}

void ZenQuadtree::applyInside(const Zen2dRegion& region, const Zen2dRegion& clip, void (*function)(ZenActor*, void*),
                              void* data, const Zen2dMatrix* matrix) const
{
    std::vector<ZenActor*> actors;
    collect(actors, region, [&](const ZenActor* actor) { return actor->inside2d(clip, matrix); });
    for (ZenActor* actor : actors)
        function(actor, data);
}

ZenActor* ZenQuadtree::contains(const Zen2dPoint& point, const Zen2dPoint& windowPoint, const Zen2dMatrix* matrix) const
{
    const ZenQuadtree* node = this;
    while (node && node->m_area.contains(point.x, point.y)) {
        for (const ZenLink* link = node->m_actors.first; link; link = link->next) {
            const auto actor = static_cast<ZenActor*>(link->value);
            if (actor->contains2d(windowPoint, matrix))
                return actor;
        }
        const Quarter quarter = node->quarterOf(point);
        node = quarter == None ? nullptr : node->m_children[quarter];
    }
    return nullptr;
}
