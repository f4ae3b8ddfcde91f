#pragma once

#include <zen/attributes.h>
#include <zen/files.h>
#include <zen/geometry2d.h>
#include <zen/geometry3d.h>
#include <zen/list.h>
#include <zen/memory.h>
#include <zen/outline.h>
#include <zen/report.h>
#include <zen/rounding.h>
#include <zen/scratch.h>
#include <zen/table.h>
