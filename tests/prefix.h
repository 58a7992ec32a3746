#pragma once
#include <gtest/gtest.h>

#include "engine/prefix.h"
