#pragma once

#include <zen/image.h>
#include <zen/scene.h>

#include <iosfwd>

class ZenBitmap;

enum ZenPSPaperFormat : unsigned int {
    ZenPaperA4 = 0,
    ZenPaperA3 = 1,
    ZenPaperA2 = 2,
    ZenPaperA1 = 3,
    ZenPaperLetter = 4,
    ZenPaperLegal = 5,
    ZenPaperFilm = 6, // 24 x 36 mm
    ZenPaperOther = 7
};

// A scene without a window, for pictures. It needs no stage:
//
//     ZenOffScene scene(director, {0, 0, 800, 600}, nullptr);
//     theater->connect(&scene);
//     scene.on();
//     theater->drawAll(&scene, nullptr, 1);
//     scene.savePPM("picture.ppm", 1, 1);
//
// Made from another scene, it has the size of that scene's window, its cameras and its lights. Like every scene it
// shows all layers when it is connected: what the other scene hides has to be hidden here, too.
class ZenOffScene : public ZenActorClass<ZenOffScene, ZenScene> {
public:
    ZenOffScene(ZenDirector* director, const Zen2dRect& rect, ZenMakeUp* makeUp);
    explicit ZenOffScene(const ZenScene& scene);
    ZenOffScene(const ZenOffScene& other);
    explicit ZenOffScene(ZenIStream& in);
    ~ZenOffScene() override;

    void write(ZenOStream& out) const override;
    void apply2d(const Zen2dMatrix& matrix) override; // another size makes a new picture
    Zen2dRect bboxVisible() const override { return viewRect(); }
    unsigned long isInvalidatingTheater() const override { return m_on ? ZenScene::isInvalidatingTheater() : 1; }
    __GLXcontextRec* context() const override { return m_context; }
    unsigned long drawingCanvas() const override { return m_canvas; }
    unsigned long isOffScreenRenderer() const override { return 1; }

    void initOffScreen(); // an empty picture
    void on();            // changes are drawn at once
    void off();

    // The pixels of a rectangle, which is first cut down to the picture. With a null buffer you get a new array, from
    // new[].
    unsigned char* pixels(Zen2dRect& rect, ZenImageType type, unsigned char* buffer, unsigned long topDown) const;
    unsigned char* pixels(Zen2dRect& rect, ZenImageType type, unsigned char* buffer) const;
    ZenImage* image(ZenImageType type, const char* name, unsigned long mipmap) const;

    // Files; 0 when they could not be written. A PostScript page has the picture where the settings say: on a paper
    // with margins, in a place between them, all in inches. At first the picture is as large as it can be on A4. Larger
    // formats need such paper in the printer, or `ps2pdf -sPAPERSIZE=a3`. The page lies on its side, unless a derived
    // class returns 0 from getOrientation() and calls initPS() in its constructor.
    unsigned long savePPM(const char* file, unsigned long raw, unsigned long pnm) const;
    unsigned long savePostScript(const char* file, unsigned long color);
    void initPS();
    void setPSPaperFormat(ZenPSPaperFormat format);
    void setPSPaperFormat(const float& width, const float& height, const float& marginX, const float& marginY);
    void setPSMapping(const float& x, const float& y, const float& width, const float& height, const double& rotation);
    void maxPSRatioMapping();
    void maxPSSizeMapping();                                     // without keeping its sides in proportion
    virtual int getOrientation() const { return m_orientation; } // 1 is landscape
    virtual ZenPSPaperFormat getPaperFormat() const { return m_format; }
    virtual void getPSPaperInfo(float& width, float& height, float& marginX, float& marginY) const;
    virtual void getPSMapping(float& x, float& y, float& width, float& height, double& rotation) const;

    void writePostScriptHeader(unsigned long color) const;
    void writeImage(unsigned long color) const;
    void writePostScriptTrailer() const;

private:
    void closeOffScreen();

    ZenUse<ZenBitmap> m_bitmap;
    __GLXcontextRec* m_context = nullptr;
    unsigned long m_canvas = 0;
    unsigned long m_on = 0;

    int m_orientation = 1;
    ZenPSPaperFormat m_format = ZenPaperA4;
    struct {
        float width = 0, height = 0, marginX = 0, marginY = 0;
    } m_paper;
    struct {
        float x = 0, y = 0, width = 0, height = 0;
        double rotation = 0;
    } m_place;
    std::ostream* m_out = nullptr; // while a page is written
};

using zeninitZenOffScene = ZenClassRegistration<ZenOffScene>;
