#pragma once

#include "client/diagrams/VoronoiGenerator.h"

// Draws the cells of all sites for one frame. Edges with an open end, which a diagram that broke off leaves, are left out.
void DrawCells(VoronoiQuillon::VoronoiGenerator& generator);
