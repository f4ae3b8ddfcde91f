#include "fixture.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/font.h>
#include <zen/makeup.h>
#include <zen/pattern.h>
#include <zen/report.h>
#include <zen/view.h>

#include <support/pointer.h>

#include <X11/Xlib.h>

#include <sys/socket.h>
#include <unistd.h>

namespace {

// Counts how many of its kind live.
class Job : public ZenWorkProcedure {
public:
    Job() { ++count; }
    ~Job() override { --count; }

    static inline int count = 0;
};

class Alarm : public ZenTimer {
public:
    explicit Alarm(ZenDirector* director) : ZenTimer(director, 0, 1) { ++count; }
    ~Alarm() override { --count; }
    void activate() override {}

    static inline int count = 0;
};

} // namespace

TEST_F(DisplayTest, AnOpenDirectorIsListedAndAClosedOneIsNot)
{
    ASSERT_TRUE(ZenGetAllDirectors());
    EXPECT_TRUE(ZenGetAllDirectors()->find(director.get()));
    ZenDirector second("Second");
    EXPECT_EQ(ZenGetAllDirectors()->first->value, &second);

    EXPECT_FALSE(director->isClosed());
    director->close();
    EXPECT_TRUE(director->isClosed());
    EXPECT_FALSE(ZenGetAllDirectors()->find(director.get()));
    director->close();
    director.reset();
    EXPECT_EQ(second.hasEvents(), 0);
}

TEST(Director, WithoutADisplayTheProgramEndsAndSaysSo)
{
    EXPECT_EXIT(
        {
            dup2(STDERR_FILENO, STDOUT_FILENO);
            ZenDirector("Test", "nowhere:0");
        },
        testing::ExitedWithCode(1), "## Zentor : Can't open display.\n##         \\(Check your DISPLAY variable\\)\n");
}

TEST(Director, AnAdoptedConnectionStaysOpen)
{
    test::XServer::use();
    Display* display = XOpenDisplay("");
    {
        ZenDirector director(display, nullptr);
        EXPECT_EQ(director.display(), display);
        new ZenView(&director, {0, 0, 50, 50}, "Left open", 0, 1);
    }
    EXPECT_EQ(XSync(display, False), 1);
    Window root, parent, *children = nullptr;
    unsigned int count = 0;
    XQueryTree(display, DefaultRootWindow(display), &root, &parent, &children, &count);
    EXPECT_EQ(count, 0u) << "windows that outlived their director";
    XFree(children);
    XCloseDisplay(display);
}
