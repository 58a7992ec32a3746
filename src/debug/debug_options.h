#pragma once

class DebugConsole;

// The console's own tools: a counter of frames, and a view of the last exception.
namespace DebugOptions {
void Add(DebugConsole& console);
}
