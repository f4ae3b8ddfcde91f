#include "foundation/place.h"

#include <zen/link_image.h>
#include <zen/stage.h>

#include <algorithm>
#include <vector>

namespace {

constexpr int kNoChild = -1;

struct Branch {
    ZenLinkImage* link;
    int child; // index in the tree, or kNoChild if another link has led there before
};

struct Node {
    ZenActor* actor;
    std::vector<Branch> branches;
    long height = 0; // of the node and everything below it in the tree
    bool isPlaced = false;
};

using Tree = std::vector<Node>; // parents before their children

long heightOf(const ZenActor* actor)
{
    return actor->bbox2d(nullptr).h;
}

// Depth first: everything behind a link comes before the next link of the same actor.
Tree treeFrom(ZenActor* root, const ZenKey* links)
{
    Tree tree;
    std::vector<std::pair<std::size_t, const ZenLink*>> open; // nodes, each with the next of its links
    const auto enter = [&](ZenActor* actor) {
        actor->setProperty(ZenVisitedFlag);
        open.emplace_back(tree.size(), static_cast<const ZenLink*>(actor->getUserProperty(links)));
        tree.push_back({actor, {}});
    };
    enter(root);
    while (!open.empty()) {
        auto& [node, next] = open.back();
        if (!next) {
            open.pop_back();
            continue;
        }
        auto* const link = static_cast<ZenLinkImage*>(next->value);
        next = next->next;
        ZenActor* const end = link->to();
        if (!end)
            continue;
        const bool isNew = !end->getProperty(ZenVisitedFlag);
        tree[node].branches.push_back({link, isNew ? static_cast<int>(tree.size()) : kNoChild});
        if (isNew)
            enter(end);
    }
    for (const Node& node : tree) {
        node.actor->removeProperty(ZenVisitedFlag);
        for (const Branch& branch : node.branches) // a file may have set the flag of an actor that was not visited
            branch.link->to()->removeProperty(ZenVisitedFlag);
    }
    return tree;
}

void measure(Tree& tree, long gap)
{
    for (auto node = tree.rbegin(); node != tree.rend(); ++node) {
        long sum = node->branches.empty() ? 0 : gap * static_cast<long>(node->branches.size() - 1);
        for (const auto& [link, child] : node->branches)
            if (link->isVisible())
                sum += child == kNoChild ? heightOf(link->to()) : tree[child].height;
        node->height = std::max(sum, heightOf(node->actor));
    }
}

void moveTo(ZenActor* actor, const Zen2dPoint& corner)
{
    const Zen2dRect box = actor->bbox2d(nullptr);
    if (corner != box)
        actor->apply2d(Zen2dMatrix(ZenBetween(box, corner)));
}

} // namespace

// Places the children of an actor in a column on its right, with the actor at half the height of the column. Hidden
// links count for nothing. A link to an actor that was placed before only reserves room.
void ZenStage::pretty(ZenActor* root, unsigned long horizontalGap, unsigned long verticalGap)
{
    if (isLink(root))
        return;
    const long across = static_cast<long>(horizontalGap), down = static_cast<long>(verticalGap);
    Tree tree = treeFrom(root, fromKey());
    measure(tree, down);

    beginDrawing();
    tree.front().isPlaced = true;
    for (const Node& parent : tree) {
        if (!parent.isPlaced)
            continue;
        const Zen2dRect box = parent.actor->bbox2d(nullptr);
        long top = ZenCentreOf(box).y - parent.height / 2;
        for (const auto& [link, child] : parent.branches) {
            if (!isVisible(link))
                continue;
            long height = heightOf(link->to());
            if (child != kNoChild) {
                Node& node = tree[child];
                moveTo(node.actor, ZenPlace(box.right() + across, top + node.height / 2 - height / 2));
                node.isPlaced = true;
                height = node.height;
            }
            top += height + down;
        }
    }
    flushDrawing(1);
}
