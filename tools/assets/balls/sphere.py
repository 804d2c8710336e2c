"""Tools to draw balls: fields on a sphere, and small solids. Left-handed, y up, the front is -z.

A pattern is a square picture of the whole ball, folded open like an octahedron. A field has a value for each of its
pixels: mostly the distance to an edge in radians, + inside, which `sh` turns into a soft edge.
"""
import os
import sys
import struct

import numpy as np
from PIL import Image

OUT = sys.argv[1]
os.makedirs(f"{OUT}/skins", exist_ok=True)
os.makedirs(f"{OUT}/sprites", exist_ok=True)
N = 192
REACH = 0.12
PI = np.pi


def _dirs():
    u = ((np.arange(N) + 0.5) / N - 0.5) / (0.5 - 2 / N)
    x, z = np.meshgrid(u, u)  # column = x, row = z
    x, z = x.copy(), z.copy()
    m = abs(x) > 1
    z[m] = -z[m]
    x[m] = np.sign(x[m]) * 2 - x[m]
    m = abs(z) > 1
    x[m] = -x[m]
    z[m] = np.sign(z[m]) * 2 - z[m]
    y = 1 - abs(x) - abs(z)
    lo = y < 0
    x2 = np.where(lo, (1 - abs(z)) * np.where(x < 0, -1, 1), x)
    z2 = np.where(lo, (1 - abs(x)) * np.where(z < 0, -1, 1), z)
    q = np.stack([x2, y, z2], -1).reshape(-1, 3)
    return q / np.linalg.norm(q, axis=1, keepdims=True)


Q = _dirs()
X, Y, Z = Q.T
TH = np.arccos(np.clip(Y, -1, 1))
PH = np.arctan2(X, -Z)  # TH: angle from the top. PH: angle round the ball, 0 in front, + to the right
sh = lambda d: np.clip(0.5 + d / REACH, 0, 1)  # signed distance in radians, + inside


def unit(v):
    v = np.asarray(v, float)
    return v / np.linalg.norm(v, axis=-1, keepdims=True)


def D(lon, lat):  # degrees: right of the front, above the middle
    a, b = np.radians(lon), np.radians(lat)
    return np.stack([np.sin(a) * np.cos(b), np.sin(b) + 0 * a, -np.cos(a) * np.cos(b)], -1)


def ang(c, q=None):
    return np.arccos(np.clip((Q if q is None else q) @ unit(c), -1, 1))


def disc(c, r):
    return r - ang(c)


def band(axis, w, off=0):
    return w - abs(np.arcsin(np.clip(Q @ unit(axis), -1, 1)) - off)


def fib(n, rot=0.0):
    i = np.arange(n)
    y = 1 - 2 * (i + 0.5) / n
    r = np.sqrt(1 - y * y)
    t = i * 2.399963 + rot
    return np.stack([np.cos(t) * r, y, np.sin(t) * r], -1)


def smax(a, b, k):
    h = np.maximum(k - abs(a - b), 0) / k
    return np.maximum(a, b) + h * h * k * 0.25


def smin(a, b, k):
    return -smax(-a, -b, k)


def uni(*a):
    return np.maximum.reduce(a)


def line(a, b, w, w2=None):  # a thick great-circle piece, w half width at a, w2 at b
    a, b = unit(a), unit(b)
    n = np.cross(a, b)
    L = np.linalg.norm(n)
    if L < 1e-6:
        return w - ang(a)
    n /= L
    al = np.arccos(np.clip(a @ b, -1, 1))
    p = Q - np.outer(Q @ n, n)
    t = np.arctan2(p @ np.cross(n, a), p @ a)
    t = np.clip(np.where(t < -PI + al / 2, t + 2 * PI, t), 0, al)
    c = np.outer(np.cos(t), a) + np.outer(np.sin(t), np.cross(n, a))
    d = np.arccos(np.clip((c * Q).sum(1), -1, 1))
    return w + ((w2 if w2 is not None else w) - w) * t / al - d


def path(pts, w, w2=None):
    k = len(pts) - 1
    w2 = w if w2 is None else w2
    return uni(*[line(pts[i], pts[i + 1], w + (w2 - w) * i / k, w + (w2 - w) * (i + 1) / k) for i in range(k)])


def flat(c, turn=0.0):  # a flat sheet laid on the ball at c: u to the right, v up, in radians
    c = unit(c)
    up = np.array([0, 1.0, 0]) if abs(c[1]) < 0.97 else np.array([0, 0, 1.0])
    r = unit(np.cross(c, up))
    u_ = np.cross(r, c)
    a = ang(c)
    s = np.where(a > 1e-6, a / np.maximum(np.sin(a), 1e-6), 1)
    u, v = (Q @ r) * s, (Q @ u_) * s
    t = np.radians(turn)
    far = a > 2.2
    u, v = u * np.cos(t) - v * np.sin(t), u * np.sin(t) + v * np.cos(t)
    u = np.where(far, 9, u)
    return u, v


def poly(uv, pts, r=0.0):  # distance to a polygon, + inside, corners rounded by r
    u, v = uv
    P = np.asarray(pts, float)
    d = np.full(u.shape, 1e9)
    ins = np.zeros(u.shape, bool)
    k = len(P)
    for i in range(k):
        a, b = P[i], P[(i + 1) % k]
        e = b - a
        wu, wv = u - a[0], v - a[1]
        t = np.clip((wu * e[0] + wv * e[1]) / (e @ e), 0, 1)
        d = np.minimum(d, (wu - e[0] * t) ** 2 + (wv - e[1] * t) ** 2)
        c = (a[1] > v) != (b[1] > v)
        x = np.where(c, (b[0] - a[0]) * (v - a[1]) / np.where(b[1] == a[1], 1e-9, b[1] - a[1]) + a[0], 0)
        ins ^= c & (u < x)
    return np.where(ins, 1, -1) * np.sqrt(d) + r


def star(n, R, r, turn=0):
    return [
        ((R if i % 2 == 0 else r) * np.sin(PI * i / n + turn), (R if i % 2 == 0 else r) * np.cos(PI * i / n + turn))
        for i in range(2 * n)
    ]


def circ(uv, x, y, r):
    return r - np.hypot(uv[0] - x, uv[1] - y)


def seg(uv, a, b, w, w2=None):
    a, b = np.array(a, float), np.array(b, float)
    e = b - a
    t = np.clip(((uv[0] - a[0]) * e[0] + (uv[1] - a[1]) * e[1]) / (e @ e), 0, 1)
    return w + ((w if w2 is None else w2) - w) * t - np.hypot(uv[0] - a[0] - e[0] * t, uv[1] - a[1] - e[1] * t)


_r = np.random.RandomState(5)
_G = unit(_r.normal(size=(64, 3)))


def noise(f, seed=0, oct=2, q=None):  # smooth, about -1..1
    q = Q if q is None else q
    o = 0
    r = np.random.RandomState(seed)
    for k in range(oct):
        s = 0
        for _ in range(7):
            d = unit(r.normal(size=3))
            s = s + np.sin((q @ d) * f * 2**k * r.uniform(0.7, 1.4) + r.uniform(0, 6.28))
        o = o + s / 2.2 / 1.7**k
    return o / 1.4


def save(name, r=None, g=None, b=None, a=None, bits=(8, 8, 8, 8)):
    z = np.zeros(N * N)
    out = []
    for c, q in zip((r, g, b, a), bits):
        L = 2**q - 1
        out.append(z if c is None else np.round(np.nan_to_num(np.clip(c, 0, 1)) * L) / L)
    Image.fromarray((np.stack(out, -1).reshape(N, N, 4) * 255 + 0.5).astype(np.uint8), "RGBA").save(
        f"{OUT}/skins/{name}.png"
    )


class Mesh:
    def __init__(s):
        s.p = []
        s.n = []
        s.d = []
        s.c = []
        s.t = []

    # c: paint, flutter 0..1, unfolds 0..1 ; d: place in the pattern, shorter where darker
    def add(s, p, n, d, t, paint=0, flut=0, unf=0):
        o = sum(len(x) for x in s.p)
        p = np.asarray(p, float)
        k = len(p)
        s.p.append(p)
        s.n.append(unit(n))
        s.d.append(np.asarray(d, float))
        f = lambda v: np.broadcast_to(np.asarray(v, float), (k,))
        s.c.append(np.stack([f(paint), f(flut), f(unf)], -1))
        s.t.append(np.asarray(t, int) + o)
        return s

    def grid(s, P, paint=0, flut=0, unf=0, d=None, dark=1.0, closeu=False, normals=None, keep=None):  # P[rows,cols,3]
        R, C = P.shape[:2]
        if normals is None:
            du = (
                np.gradient(P, axis=1)
                if not closeu
                else np.gradient(np.concatenate([P[:, -2:-1], P, P[:, 1:2]], 1), axis=1)[:, 1:-1]
            )
            n = np.cross(du, np.gradient(P, axis=0))
            l = np.linalg.norm(n, axis=-1, keepdims=True)
            bad = l[..., 0] < 1e-7
            n = n / np.maximum(l, 1e-9)
            for i, j in zip(*np.where(bad)):
                n[i, j] = unit(n[min(max(i, 1), R - 2) if i in (0, R - 1) else i].mean(0) + 1e-9)
            cen = P.reshape(-1, 3).mean(0)
            if (n * (P - cen)).sum() < 0:
                n = -n
        else:
            n = normals
        i, j = np.meshgrid(np.arange(R - 1), np.arange(C - 1), indexing="ij")
        a = (i * C + j).ravel()
        t = np.concatenate([np.stack([a, a + 1, a + C], -1), np.stack([a + 1, a + C + 1, a + C], -1)])
        if d is None:
            d = unit(P + 1e-9)
        d = d * np.broadcast_to(np.asarray(dark, float), (R, C))[..., None]
        fl = lambda v: np.broadcast_to(np.asarray(v, float), (R, C)).ravel()
        return s.add(P.reshape(-1, 3), n.reshape(-1, 3), d.reshape(-1, 3), t, fl(paint), fl(flut), fl(unf))

    def save(s, name):
        p, n, d, c, t = [np.concatenate(x) for x in (s.p, s.n, s.d, s.c, s.t)]
        a, b, e = p[t[:, 0]], p[t[:, 1]], p[t[:, 2]]
        cr = np.cross(b - a, e - a)
        ar = np.linalg.norm(cr, axis=1)
        t = t[ar > 1e-7]
        cr = cr[ar > 1e-7]
        w = (cr * (n[t].sum(1))).sum(1) < 0
        t[w] = t[w][:, [0, 2, 1]]
        used = np.unique(t)
        m = np.full(len(p), -1)
        m[used] = np.arange(len(used))
        t = m[t]
        p, n, d, c = p[used], n[used], d[used], c[used]
        o = struct.pack("<HH", len(p), len(t))
        V = np.zeros(len(p), dtype=[("p", "<i2", 3), ("n", "<i2", 3), ("d", "<i2", 3), ("c", "u1", 3), ("z", "u1")])
        V["p"] = np.round(p * 8192)
        V["n"] = np.round(n * 32767)
        V["d"] = np.round(np.clip(d, -1, 1) * 32767)
        V["c"][:, 0] = c[:, 0]
        V["c"][:, 1:] = np.round(c[:, 1:] * 255)
        open(f"{OUT}/skins/{name}.mesh", "wb").write(o + V.tobytes() + t.astype("<u2").tobytes())
        print(name, len(p), "vertices", len(t), "triangles")


def cubesphere(k=11, f=None, m=None, dark=None, paint=0):  # an even sphere without poles
    m = m or Mesh()
    u = np.tan(np.linspace(-1, 1, k + 1) * PI / 4)
    a, b = np.meshgrid(u, u)
    for ax in range(3):
        for sg in (-1, 1):
            P = np.zeros((k + 1, k + 1, 3))
            P[..., ax] = sg
            P[..., (ax + 1) % 3] = a
            P[..., (ax + 2) % 3] = b
            q = unit(P)
            if f is None:
                m.grid(q, d=q, normals=q, dark=1 if dark is None else dark(q), paint=paint)
            else:
                e = 1e-3
                t1 = unit(np.cross(q, np.where(abs(q[..., 1:2]) < 0.9, [[[0, 1.0, 0]]], [[[1.0, 0, 0]]])))
                t2 = np.cross(q, t1)
                F = lambda q: f(unit(q))
                n = np.cross(F(q + t1 * e) - F(q - t1 * e), F(q + t2 * e) - F(q - t2 * e))
                n = unit(n)
                n = np.where((n * q).sum(-1, keepdims=True) < 0, -n, n)
                m.grid(f(q), d=q, normals=n, dark=1 if dark is None else dark(q), paint=paint)
    return m


def lathe(
    prof, seg, m=None, axis=(0, 1, 0), at=(0, 0, 0), scl=(1, 1, 1), d=None, round_=True, **k
):  # prof (r,y) outward from the bottom
    m = m or Mesh()
    prof = np.asarray(prof, float)
    a = np.linspace(0, 2 * PI, seg + 1)
    P = np.stack([prof[:, :1] * np.sin(a), prof[:, 1:2] + 0 * a, -prof[:, :1] * np.cos(a)], -1)
    t = np.gradient(prof, axis=0)
    nn = np.stack([t[:, 1], -t[:, 0]], -1)
    nn /= np.maximum(np.linalg.norm(nn, axis=1, keepdims=True), 1e-9)
    if prof[0, 0] < 1e-6:
        nn[0] = (0, -1)
    if prof[-1, 0] < 1e-6:
        nn[-1] = (0, 1)
    n = np.stack([nn[:, :1] * np.sin(a), nn[:, 1:2] + 0 * a, -nn[:, :1] * np.cos(a)], -1)
    s = np.array(scl, float)
    P = P * s
    n = unit(n / s)
    ax = unit(axis)
    y = np.array([0, 1.0, 0])
    v = np.cross(y, ax)
    c = y @ ax
    if c > -0.9999:
        K = np.array([[0, -v[2], v[1]], [v[2], 0, -v[0]], [-v[1], v[0], 0]])
        Rm = np.eye(3) + K + K @ K / (1 + c)
    else:
        Rm = np.diag([1, -1.0, -1])
    P = P @ Rm.T + np.array(at, float)
    n = n @ Rm.T
    return m.grid(P, normals=n, d=d(P) if callable(d) else d, **k)


def ell(r, k, t0=0, t1=PI):
    t = np.linspace(t0, t1, k + 1)
    return [(r * np.sin(x), -r * np.cos(x)) for x in t]


def blade(m, curve, width, thick, normal, paint=1, flut=0, unf=0, ring=8, steps=9):
    # a thick leaf along a curve, for wings, flames and stalks. curve, width, thick, flut: functions of 0..1
    t = (1 - np.cos(np.linspace(0.0, 1, steps) * PI)) / 2
    f = lambda v: (v(t) if callable(v) else v) * np.ones(steps)
    C = np.asarray(curve(t), float)
    e = 1e-3
    T = unit(np.asarray(curve(t + e)) - np.asarray(curve(t - e)))
    Nn = unit(np.asarray(normal, float) + 0 * C)
    S = unit(np.cross(T, Nn))
    Nn = np.cross(S, T)
    a = np.linspace(0, 2 * PI, ring + 1) + PI / ring
    sq = lambda x: np.sign(x) * abs(x) ** 0.8
    w = f(width)[:, None, None]
    h = f(thick)[:, None, None]
    ca, sa = sq(np.cos(a))[None, :, None], sq(np.sin(a))[None, :, None]
    P = C[:, None] + S[:, None] * ca * w + Nn[:, None] * sa * h
    n = unit(
        S[:, None] * np.cos(a)[None, :, None] * np.maximum(h, 0.01)
        + Nn[:, None] * np.sin(a)[None, :, None] * np.maximum(w, 0.01)
    )
    dw = np.gradient(f(width), np.maximum.accumulate(t + np.arange(steps) * 1e-6))[:, None, None]
    L = np.linalg.norm(np.asarray(curve(np.array([1.0]))) - np.asarray(curve(np.array([0.0]))))
    n = unit(n - T[:, None] * np.clip(dw / L, -3, 3) * abs(ca) * 0.8)
    return m.grid(P, normals=n, paint=paint, flut=f(flut)[:, None], unf=f(unf)[:, None])


def leafw(w, peak=0.5, end=0.02):
    return (
        lambda t: end + (w - end) * np.clip(np.sin(np.clip(t, 0, 1) ** (np.log(0.5) / np.log(peak)) * PI), 0, 1) ** 0.62
    )


def fan(m, root, X_, Y_, a0, a1, length, thick, paint=1, flut=1.0, rows=5, cols=9, wave=0.05, hem=0.12, sq=4.0):
    # a veil: spreads from its root between two angles, thick in the middle, with a soft waving hem
    X_, Y_ = unit(X_), unit(Y_)
    Z_ = np.cross(X_, Y_)
    s = np.sin(np.linspace(-1, 1, cols) * PI / 2)[None]
    r = np.linspace(0, 1, rows)[:, None] ** 0.8
    al = np.radians((a0 + a1) / 2 + (a1 - a0) / 2 * s * (0.35 + 0.65 * r**0.5))
    L = length * (0.45 + 0.55 * np.sqrt(np.clip(1 - abs(s) ** sq, 0, 1))) * (1 + hem * np.cos(s * 2.5 * PI) * r)
    rr = 0.06 + r * L
    off = wave * np.sin(s * 5 + r * 2) * r
    C = (
        np.asarray(root)
        + rr[..., None] * (np.sin(al)[..., None] * X_ + np.cos(al)[..., None] * Y_)
        + off[..., None] * Z_
    )
    h = thick * np.sqrt(np.clip(1 - s**2, 0, 1)) * np.sqrt(np.clip(1 - r**4, 0, 1))
    out = (np.sin(al)[..., None] * X_ + np.cos(al)[..., None] * Y_) * r[..., None] ** 3
    sd = (np.cos(al)[..., None] * X_ - np.sin(al)[..., None] * Y_) * (s**3)[..., None]
    for g in (1, -1):
        m.grid(
            C + g * h[..., None] * Z_, normals=unit(g * Z_ + out * 0.9 + sd * 0.9), paint=paint, flut=(r * flut + 0 * s)
        )
    return m


def hx(h):
    h = h.lstrip("#")
    return [int(h[i : i + 2], 16) / 255 for i in (0, 2, 4)]


def level(F, t):  # distance to the line on which F, a function of a direction, has the value t
    a = np.where(abs(Q[:, 1:2]) < 0.9, [[0, 1.0, 0]], [[1.0, 0, 0]])
    t1 = unit(np.cross(Q, a))
    t2 = np.cross(Q, t1)
    e = 0.01
    g = np.hypot(F(unit(Q + t1 * e)) - F(unit(Q - t1 * e)), F(unit(Q + t2 * e)) - F(unit(Q - t2 * e))) / (2 * e)
    return (F(Q) - t) / np.maximum(g, 0.6)


def geo(f):  # even points: the corners of an icosahedron, each edge cut in f
    t = (1 + 5**0.5) / 2
    V = unit(
        np.array(
            [
                (-1, t, 0),
                (1, t, 0),
                (-1, -t, 0),
                (1, -t, 0),
                (0, -1, t),
                (0, 1, t),
                (0, -1, -t),
                (0, 1, -t),
                (t, 0, -1),
                (t, 0, 1),
                (-t, 0, -1),
                (-t, 0, 1),
            ]
        )
    )
    F = []
    L = min(np.linalg.norm(V[0] - V[i]) for i in range(1, 12)) * 1.05
    P = []
    for i in range(12):
        for j in range(i):
            for k in range(j):
                if all(np.linalg.norm(V[a] - V[b]) < L for a, b in ((i, j), (j, k), (i, k))):
                    F.append((i, j, k))
                    for a in range(f + 1):
                        for b in range(f + 1 - a):
                            P.append(unit(V[i] * a + V[j] * b + V[k] * (f - a - b)))
    P = np.array(P)
    u = []
    for p in P:
        if not any(np.linalg.norm(p - x) < 1e-3 for x in u):
            u.append(p)
    return np.array(u), V, F


def cells(C):  # distance to the nearest border, index of the cell, and distance from its middle
    d = np.arccos(np.clip(Q @ C.T, -1, 1))
    o = np.sort(d, 1)
    return (o[:, 1] - o[:, 0]) / 2 * 1.04, d.argmin(1), o[:, 0]


def turn(q, lon, lat=0, roll=0):  # rotate directions or points
    a, b, c = np.radians([lon, lat, roll])
    Ry = np.array([[np.cos(a), 0, -np.sin(a)], [0, 1, 0], [np.sin(a), 0, np.cos(a)]])
    Rx = np.array([[1, 0, 0], [0, np.cos(b), -np.sin(b)], [0, np.sin(b), np.cos(b)]])
    Rz = np.array([[np.cos(c), -np.sin(c), 0], [np.sin(c), np.cos(c), 0], [0, 0, 1]])
    return q @ (Ry @ Rx @ Rz).T
