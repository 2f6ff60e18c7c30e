#pragma once

#include <string>

#include "story/chapters/ChapterData.h"

namespace Engine {
class Image;
}

// The chapter in which the player is, and what the screens show of it. After the story's end it is the one behind the
// last, and has no data.
namespace CurrentChapter {

int Index();
int Part();
ChapterData* Data();
bool IsLastPart();

std::string Title();
std::string Label();  // "Chapter 2"

// Puts a sprite on the image. A template is copied below it, and the image itself is switched off.
void ShowPicture(const ChapterData::ImageData& picture, Engine::Image* image);

}  // namespace CurrentChapter
