#include "images/prolog.h"

// Fonts are encoded anew as Latin-1, like text on the screen, and keep their names. The hyphen keeps its width.
const char kPostScriptProlog[] = R"PS(%%BeginProlog
/krolw true def
/bd { bind def } bind def
/ld { load def } bd
/x /exch ld
/t /translate ld
/G /gsave ld
/g /grestore ld
/mt /moveto ld
/lt /lineto ld
/rmt /rmoveto ld
/rlt /rlineto ld
/r /roll ld
/n /newpath ld
/sc /gsave ld
/c /closepath ld
/slw /setlinewidth ld
/sf /setfont ld
/s { krolw { stroke } { matrix currentmatrix imtrx setmatrix stroke setmatrix } ifelse } bd
/rc { currentrgbcolor currentlinewidth currentdash currentfont grestore setfont setdash setlinewidth setrgbcolor } bd
/fillpat { 8 dict begin /evenOdd x def /tileH x def /tileW x def /cell x def
  flattenpath pathbbox /top x def /right x def /bottom x def /left x def
  gsave evenOdd { eoclip } { clip } ifelse newpath left bottom translate
  top bottom sub tileH div ceiling cvi 1 add {
    gsave right left sub tileW div ceiling cvi 1 add { gsave cell grestore tileW 0 translate } repeat grestore
    0 tileH translate } repeat
  grestore end } bd
/rect { moveto dup 0 x rlineto x 0 rlineto neg 0 x rlineto closepath } bd
/kroshow { { pop pop currentpoint round x round x moveto } x kshow } bd
/readpattern { mul string currentfile x readhexstring pop /p x def } bd
/imtrx matrix currentmatrix def
/Latin1 ISOLatin1Encoding 256 array copy def
Latin1 45 /hyphen put
[ /Helvetica /Helvetica-Bold /Helvetica-Oblique /Helvetica-BoldOblique /Courier /Courier-Bold /Courier-Oblique
  /Courier-BoldOblique /Times-Roman /Times-Bold /Times-Italic /Times-BoldItalic ] {
  dup findfont dup length dict begin { 1 index /FID eq { pop pop } { def } ifelse } forall
  /Encoding Latin1 def currentdict end definefont pop } forall
%%EndProlog
)PS";
