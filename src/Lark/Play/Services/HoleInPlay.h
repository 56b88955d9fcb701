#pragma once

namespace Lark::Play {

// Leads a page on with its group: from the hole that it shows to the next, once that hole has got its scores on any phone.
// A golfer who looks at another hole stays there.
class HoleInPlay {
public:
    void Watch(); // The current hole, if its scores are still to come.
    void Begin(); // The same on a page that opens for the first time. Its hole may have got the scores before.
    bool GoOn(); // True if the current hole is another one now.
    int Next() const; // Where the group plays on after the current hole. That one if nothing else is to come.

private:
    int _watched = 0;
};

}
