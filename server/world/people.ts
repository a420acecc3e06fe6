export interface Person {
  id: number
  token: string
  mobile: string
  nickname: string
}

export const people: Person[] = [{ id: 1, token: 'sample-1', mobile: '13800138000', nickname: '许青禾' }]
