// A library for LD_PRELOAD that measures how long a program's frames take, from one SDL_GL_SwapWindow to the next. When the program ends,
// writes a line for each frame to the file $FRAMES: milliseconds by the clock, of processor time, and of the main thread's processor time.
#define _GNU_SOURCE
#include <dlfcn.h>
#include <stdio.h>
#include <stdlib.h>
#include <time.h>

enum { Most = 100000 };
static const clockid_t Clocks[] = {CLOCK_MONOTONIC, CLOCK_PROCESS_CPUTIME_ID, CLOCK_THREAD_CPUTIME_ID};
static double s_Times[Most][3];
static int s_Count;

static void Write(void) {
    FILE* const file = getenv("FRAMES") ? fopen(getenv("FRAMES"), "w") : NULL;
    if (!file)
        return;
    for (int i = 1; i < s_Count; ++i)
        fprintf(file, "%.4f %.4f %.4f\n", s_Times[i][0] - s_Times[i - 1][0], s_Times[i][1] - s_Times[i - 1][1],
                s_Times[i][2] - s_Times[i - 1][2]);
    fclose(file);
}

void SDL_GL_SwapWindow(void* window) {
    static void (*swap)(void*);
    if (!swap) {
        swap = (void (*)(void*))dlsym(RTLD_NEXT, "SDL_GL_SwapWindow");
        atexit(Write);
    }
    swap(window);
    if (s_Count == Most)
        return;
    for (int i = 0; i < 3; ++i) {
        struct timespec now;
        clock_gettime(Clocks[i], &now);
        s_Times[s_Count][i] = now.tv_sec * 1e3 + now.tv_nsec * 1e-6;
    }
    ++s_Count;
}
