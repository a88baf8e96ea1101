#pragma once

#include "client/diagrams/VoronoiGenerator.h"

// Draws the cells of all sites for one frame, without edges that have an open end. Such edges remain, for instance,
// when CreateDiagram has thrown.
void DrawCells(VoronoiQuillon::VoronoiGenerator& generator);
