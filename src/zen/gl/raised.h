#pragma once

// Until the end of the scope, brings what is drawn at a depth, from 0 to 1, nearer to the viewer by the given distance.
class ZenRaised {
public:
    ZenRaised(float depth, float by);
    ~ZenRaised();
    ZenRaised(const ZenRaised&) = delete;
    ZenRaised& operator=(const ZenRaised&) = delete;
};
