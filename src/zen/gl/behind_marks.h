#pragma once

// While it lives, faces are drawn farther away by what they rise within so many pixels: marks on a tilted face are seen
// whole. Lines are always.
class ZenBehindMarks {
public:
    explicit ZenBehindMarks(unsigned int pixels);
    ~ZenBehindMarks();
    ZenBehindMarks(const ZenBehindMarks&) = delete;
    ZenBehindMarks& operator=(const ZenBehindMarks&) = delete;
};
