#pragma once

class ZenIStream;

void ZenSkipColor(ZenIStream& in); // reports damage as the reader of colours does, and makes none
