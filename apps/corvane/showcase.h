#pragma once

// The engine at work: loads the scene "Showcase", lets it run for a few seconds and tells what moves in it.
void RegisterShowcaseTypes();
void RunShowcase();
