#pragma once

class DebugTool;
class Services;

// Fills the console of builds for testers.
namespace TestersTools {
void Install(DebugTool& tool, Services& services);
}
