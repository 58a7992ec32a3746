#pragma once
#include <string>

#include "engine/time/task.h"

class Application;

// Opens every screen and popup that has a template, one after another, and ends the program. With a folder,
// a picture of each is left there; without one, each stays for a while.
Task<> ShowGallery(Application& application, std::string folder);

// The record counts as a player's who knows the game: a new one's lessons would lie over every picture.
void SkipLessons();
