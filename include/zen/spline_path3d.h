#pragma once

#include <zen/polyline3d.h>

#include <memory>
#include <vector>

class Zen3dCurvePath;

// A smooth curve through the points of a polyline, which is dashed. The curve needs four points: with fewer, all
// questions about it return 0. When the user picks it, the curve is line 1 and the polyline is line 0.
class Zen3dSplinePath : public ZenActorClass<Zen3dSplinePath, Zen3dPolyline> {
public:
    Zen3dSplinePath(ZenDirector* director, unsigned int count, Zen3dPoint* points, unsigned long copy,
                    ZenMakeUp* makeUp);
    Zen3dSplinePath(const Zen3dSplinePath& other);
    explicit Zen3dSplinePath(ZenIStream& in);
    ~Zen3dSplinePath() override;

    void write(ZenOStream& out) const override;
    void draw3d(const ZenScene* scene) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;
    void setPoints(unsigned int count, Zen3dPoint* points, unsigned long keepArray) override;
    void setPoint(unsigned int index, const Zen3dPoint& point) override;
    void add(const Zen3dPoint& point, int position) override;
    void computeBBox() override;

    // At a fraction of the curve's length, from 0 to 1.
    virtual Zen3dPoint position(float part) const;
    virtual Zen3dVector tangent(float part) const;
    virtual Zen3dVector normal(float part) const; // away from the centre of the bend
    virtual Zen3dVector binormal(float part) const;
    virtual float curvature(float part) const; // negative where it turns left, seen from +Z
    virtual float torsion(float part) const;
    virtual void initSpace(); // after a change of the caller's array

    // By a number from 0 to 1 of which each segment takes an equal part. Derivatives, up to the third, are taken within
    // the segment.
    Zen3dPoint splinePoint(float way) const;
    Zen3dPoint splinePoint(int derivative, float way) const;

    void setSpanSize(unsigned int lines); // how many lines show a segment
    unsigned int spanSize() const { return m_spanSize; }
    void setPolylineMakeUp(ZenMakeUp* makeUp);
    ZenMakeUp* polylineMakeUp() const { return m_polylineMakeUp; }

private:
    struct Segment {
        Zen3dVector a, b, c, d; // a + bf + cf² + df³

        Zen3dVector at(float f) const { return ((d * f + c) * f + b) * f + a; }
        void include(Zen3dVolume& box) const;
    };

    const std::vector<Zen3dPoint>& drawnCurve() const;

    std::vector<Segment> m_segments;
    std::unique_ptr<Zen3dCurvePath> m_curve;
    mutable std::vector<Zen3dPoint> m_drawnCurve; // empty until somebody asks
    unsigned int m_spanSize = 10;
    ZenUse<ZenMakeUp> m_polylineMakeUp;
};

using zeninitZen3dSplinePath = ZenClassRegistration<Zen3dSplinePath>;

// The curve of a path by its length s. The parameter t runs from tmin to tmax along the curve. A path makes a new
// object of this class when it changes.
class Zen3dCurvePath {
public:
    explicit Zen3dCurvePath(Zen3dSplinePath* path);
    virtual ~Zen3dCurvePath() = default;

    virtual Zen3dPoint position(float s);
    virtual Zen3dVector tangent(float s);
    virtual Zen3dVector normal(float s);
    virtual Zen3dVector binormal(float s);
    virtual float curvature(float s);
    virtual float torsion(float s);
    virtual Zen3dVector derivative(int order, float s);
    virtual Zen3dVector timeDerivative(int order, float t);

    float inverseLength(float s); // the t at this length
    float speed(float t);
    float length(float t);
    float totalLength() const { return m_marks.back().length; }

private:
    template<class Value>
    struct Last { // what was computed last, and for which length
        float s = -1;
        Value value{};
    };

    struct Mark {        // a point of the path
        float t, length; // length up to there
    };

    float way(float t) const { return (t - m_tmin) / (m_tmax - m_tmin); }
    float lengthBetween(float from, float to); // of one segment at most
    float findTime(float s);

    Zen3dSplinePath* const m_path;
    const float m_tmin = 1, m_tmax;
    std::vector<Mark> m_marks;
    Last<Zen3dVector> m_tangent, m_normal, m_binormal;
    Last<float> m_time{-1, -1};
};
