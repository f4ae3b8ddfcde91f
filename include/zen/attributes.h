#pragma once

// The enumerated drawing attributes of a makeup. Their numbers stand in saved files.

enum ZenDrawMode {
    ZenDrawCopy = 0,
    ZenDrawOr = 1,
    ZenDrawAnd = 2,
    ZenDrawXor = 3,
    ZenDrawInvert = 4,
    ZenDrawCopyInverted = 5,
    ZenDrawOrInverted = 6,
    ZenDrawAndInverted = 7,
    ZenDrawEquivalence = 8
};

enum ZenFillStyle {
    ZenFillSolid = 0,    // an opaque stipple when a pattern other than "solid" is set
    ZenFillStippled = 1, // the pattern, transparent where its bits are 0
    ZenFillTiled = 2     // the colour pattern
};

enum ZenArcMode { ZenArcPieSlice = 0, ZenArcChord = 1 };

enum ZenFillRule { ZenFillEvenOdd = 0, ZenFillWinding = 1 };

enum ZenCullingMode { ZenCullNone = 0, ZenCullBack = 1, ZenCullFront = 2, ZenCullBoth = 3 };

enum ZenFaceStyle { ZenFacePoints = 1, ZenFaceLines = 2, ZenFaceFilled = 4, ZenFaceHidden = 8 };

enum ZenMarkerType {
    ZenMarkerRing = 0,
    ZenMarkerDisc = 1,
    ZenMarkerAsterisk = 2,
    ZenMarkerDiagonalCross = 3,
    ZenMarkerCross = 4
};

enum ZenFontStyle {
    ZenFontPlain = 0,
    ZenFontBold = 1,
    ZenFontUnderlined = 2,
    ZenFontItalic = 4,
    ZenFontServerName = 0x1000 // the family is a complete font name of the X server
};

// Sides, alignments and directions. Sides combine to corners: ZenPosition(ZenTop | ZenLeft).
enum ZenPosition {
    ZenNowhere = 0,
    ZenLeft = 1,
    ZenRight = 2,
    ZenTop = 4,
    ZenBottom = 8,
    ZenCentre = 16,
    ZenHorizontal = 32, // also a width
    ZenVertical = 64,   // also a height
    ZenFront = 128,
    ZenBack = 256,
    ZenCross = 1024,
    ZenDotBox = 2048,
    ZenAboutX = 0x20000, // the axes of rotations
    ZenAboutY = 0x40000,
    ZenAboutZ = 0x80000
};
