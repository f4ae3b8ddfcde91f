#pragma once

// While it lives, what is drawn at this depth, from 0 to 1, lies nearer to the viewer by so much.
class ZenRaised {
public:
    ZenRaised(float depth, float by);
    ~ZenRaised();
    ZenRaised(const ZenRaised&) = delete;
    ZenRaised& operator=(const ZenRaised&) = delete;
};
